// What every journey starts from: a local service of its own behind the built pages, and people who can sign
// in to it. Both end with the test.
import { resolve } from 'node:path'
import { type BrowserContext, test as base, expect, type Page } from '@playwright/test'
import { pickLoopbackAddress } from '../local-service/pbx/loopback'
import { type LocalService, startLocalService } from '../local-service/service'

interface Stage {
  /**
   * The build to look at: the release, one that also has the page `/kit` (`vite build --mode kit`), or the
   * softphone alone (`vite build --mode phone`).
   */
  build: 'release' | 'kit' | 'phone'
  /** Whether softphones find a PBX. */
  hasPbx: boolean
  /** Whether the pages have the keys with which they tell what people do and what fails. */
  hasTelemetry: boolean
  /** Whether people can write to the support team. */
  hasSupportChat: boolean
  service: LocalService
}

export const test = base.extend<Stage>({
  build: ['release', { option: true }],
  hasPbx: [false, { option: true }],
  hasTelemetry: [true, { option: true }],
  hasSupportChat: [false, { option: true }],
  service: async ({ build, hasPbx, hasTelemetry, hasSupportChat }, use) => {
    const folder = build === 'release' ? 'renderer' : `renderer-${build}`
    const pages = resolve(import.meta.dirname, '../dist', folder)
    const service = await startLocalService({
      pages,
      hasTelemetry,
      hasSupportChat,
      ...(hasPbx && { pbxHost: pickLoopbackAddress() }),
    })
    await use(service)
    await service.stop()
  },
  baseURL: async ({ service }, use) => use(service.webUrl),
})

export { expect }

/** Types the name and password of somebody whom the local service knows, and sends them off. */
export async function signIn(page: Page, service: LocalService, username: string): Promise<void> {
  const { password } = service.people.find(username)
  await page.locator('#username-input').fill(username)
  await page.locator('#password-input').fill(password)
  await page.getByRole('button', { name: 'Log In' }).click()
}

/** A page on which this person is signed in already and stands in the app. */
export async function openSignedIn(
  context: BrowserContext,
  service: LocalService,
  username: string,
): Promise<Page> {
  const page = await context.newPage()
  await page.goto(`${service.webUrl}/login`)
  await signIn(page, service, username)
  await page.waitForURL(url => !/\/(login|select-pbx)/.test(url.pathname))
  return page
}

/** Turns the web phone of a signed-in user on, with the first of their lines. */
export async function takeLine(page: Page, settings: object = {}): Promise<void> {
  await page.evaluate(settings => {
    const session = JSON.parse(localStorage.getItem('user-session-data') ?? '{}')
    const line = session.pbxExtensions[0]
    const acting = { currentUserExtension: line, currentUserExtensions: { [session.pbxId]: line } }
    localStorage.setItem('user-session-data', JSON.stringify({ ...session, ...acting }))
    localStorage.setItem('app-settings', JSON.stringify({ webPhone: { isEnabled: true }, ...settings }))
  }, settings)
  await page.reload()
}

/** How often this route was asked, and with which answers. */
export function answersOf(service: LocalService, path: string): (number | undefined)[] {
  return service.requests.filter(request => request.path === path).map(request => request.status)
}
