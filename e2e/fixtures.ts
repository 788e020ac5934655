// Base fixtures of all journeys: each test has its own local service with the built pages, and users who can sign in.
// The service ends with the test.
import { type BrowserContext, test as base, expect } from '@playwright/test'
import { getRandomLoopbackAddress } from '../local-service/pbx/loopback'
import { type LocalService, startLocalService } from '../local-service/service'
import { type BuildName, getBuildFolder } from '../stage/builds'

interface Stage {
  /**
   * The build to test: the release, one that also has the page `/kit` (`vite build --mode kit`), or the
   * softphone alone (`vite build --mode phone`).
   */
  build: Exclude<BuildName, 'shell'>
  /** Whether softphones can connect to a PBX. */
  hasPbx: boolean
  /** Whether the pages have the keys for sending analytics events and error reports. */
  hasTelemetry: boolean
  /** Whether the support chat is available. */
  hasSupportChat: boolean
  service: LocalService
  closedContexts: undefined
}

export const test = base.extend<Stage>({
  build: ['release', { option: true }],
  hasPbx: [false, { option: true }],
  hasTelemetry: [true, { option: true }],
  hasSupportChat: [false, { option: true }],
  service: [
    async ({ build, hasPbx, hasTelemetry, hasSupportChat }, use) => {
      const service = await startLocalService({
        pages: getBuildFolder(build),
        hasTelemetry,
        hasSupportChat,
        ...(hasPbx && { pbxHost: getRandomLoopbackAddress() }),
      })
      await use(service)
      await service.stop()
    },
    // On a Mac, tests with a PBX wait for each other.
    { timeout: 600_000 },
  ],
  // Without this, the windows of other users would stay open, and slow down the next tests of the same browser.
  closedContexts: [
    async ({ browser, service: _service }, use) => {
      await use(undefined)
      await Promise.all(browser.contexts().map(context => context.close()))
    },
    { auto: true },
  ],
  baseURL: async ({ service }, use) => use(service.webUrl),
  context: async ({ context }, use) => runWithMissingTextCheck(context, use),
})

/**
 * Runs the test with this context by calling `use`. Then fails if a page has requested a text that no language file
 * contains.
 */
export async function runWithMissingTextCheck(
  context: BrowserContext,
  use: (context: BrowserContext) => Promise<void>,
): Promise<void> {
  const missingTexts: string[] = []
  context.on('console', message => {
    if (message.text().startsWith('There is no text')) missingTexts.push(message.text())
  })
  await use(context)
  expect(missingTexts).toEqual([])
}

export { expect }

/** Returns the status of every response to requests for this path. */
export function getResponseStatuses(service: LocalService, path: string): (number | undefined)[] {
  return service.requests.filter(request => request.path === path).map(request => request.status)
}
