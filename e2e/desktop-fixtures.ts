import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { type DesktopApp, startDesktopApp } from '../desktop-stand-in/desktop-app'
import { type Installation, installApp } from '../scripts/installed-app'
import { test as base, expect } from './fixtures'

type Options = Partial<Omit<Installation, 'service'>> & { args?: string[] }

interface Desktop {
  /** Installs the desktop app and starts it; it ends with the test. */
  install: (options?: Options) => Promise<DesktopApp>
}

export const test = base.extend<Desktop>({
  install: async ({ service }, use, running) => {
    // A busy machine takes its time to start a browser.
    running.setTimeout(150_000)
    const home = await mkdtemp(join(tmpdir(), 'installed-'))
    const started: DesktopApp[] = []
    await use(async ({ args = [], ...options } = {}) => {
      const installed = await installApp(home, { page: TEST_PAGE, service, ...options })
      const app = await startDesktopApp({ ...installed, appData: home, args })
      started.push(app)
      await expect(() => app.page()).toPass({ timeout: 90_000 })
      return app
    })
    await Promise.all(started.map(app => app.kill()))
    await rm(home, { recursive: true, maxRetries: 5 })
  },
})

export { expect }

/** Listens to the shell as the app's own page does once somebody has signed in. */
const TEST_PAGE = `<!doctype html><title>Test page</title><body><script>
  told = []
  for (const notice of ['deep-link', 'global-copy-number-hotkey-result']) {
    vantri.receive(notice, value => told.push(notice + ' ' + value))
  }
  vantri.invoke('deep-link:take-launch-url').then(link => link && told.push('launched with ' + link))
</script>`

declare global {
  /** What the shell has told the test page. */
  var told: string[]
}

export const readTold = (page: Page) => page.evaluate(() => told)
