import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { type DesktopApp, startDesktopApp } from '../desktop-stand-in/desktop-app'
import type { LaunchOptions } from '../desktop-stand-in/launch'
import { type InstallOptions, installApp } from '../stage/installed-app'
import { test as base, expect as baseExpect } from './fixtures'

// Both windows load the app at the same time, which takes over 20 s on a busy machine.
export const expect = baseExpect.configure({ timeout: 60_000 })

type Options = Partial<Omit<InstallOptions, 'service'>> & Pick<LaunchOptions, 'args' | 'machine' | 'language'>

export type InstallAndStart = (options?: Options) => Promise<DesktopApp>

interface Desktop {
  /** Installs the desktop app and starts it. The app ends with the test. */
  install: InstallAndStart
  /** Starts the installed app again after it has ended. */
  startAgain: (app: DesktopApp, ...args: string[]) => Promise<DesktopApp>
}

export const test = base.extend<Desktop & { started: DesktopApp[]; home: string }>({
  home: async ({ service: _service }, use) => {
    const home = await mkdtemp(join(tmpdir(), 'installed-'))
    await use(home)
    await rm(home, { recursive: true, maxRetries: 5 })
  },
  started: async ({ home: _home }, use) => {
    const started: DesktopApp[] = []
    await use(started)
    await Promise.all(started.map(app => app.kill()))
  },
  install: async ({ service, home, started }, use, running) => {
    // Starting a browser takes long on a busy machine.
    running.setTimeout(240_000)
    await use(async ({ args = [], machine, language, ...options } = {}) => {
      const installed = await installApp(home, { page: TEST_PAGE, service, ...options })
      // The folder for downloaded installers.
      const env = { XDG_CACHE_HOME: join(home, 'cache') }
      const app = await startDesktopApp({
        ...installed,
        appData: home,
        args,
        env,
        ...(machine && { machine }),
        ...(language && { language }),
      })
      started.push(app)
      await expect(() => app.page()).toPass({ timeout: 90_000 })
      return app
    })
  },
  startAgain: async ({ started }, use) => {
    await use(async (previousApp, ...args) => {
      await previousApp.ended
      const app = previousApp.startAgain(...args)
      started.push(app)
      await app.started
      await expect(() => app.page()).toPass({ timeout: 90_000 })
      return app
    })
  },
})

/** The page of the app in most tests. It records the links and the results of setting a hotkey that the shell sends. */
const TEST_PAGE = `<!doctype html><title>Test page</title><body><script>
  receivedMessages = []
  for (const name of ['deep-link', 'global-copy-number-hotkey-result']) {
    vantri.receive(name, value => receivedMessages.push(name + ' ' + value))
  }
  vantri.invoke('deep-link:take-launch-url').then(link => link && receivedMessages.push('launched with ' + link))
</script>`

declare global {
  /** The messages that the test page has received from the shell. */
  var receivedMessages: string[]
}

/** Runs `action`, which restarts the app, and returns the page of the restarted app. */
export async function runAndWaitForRestart(app: DesktopApp, action: () => unknown): Promise<Page> {
  const { pid } = app
  await action()
  await expect.poll(() => app.pid, { timeout: 60_000 }).not.toBe(pid)
  await expect(() => app.page()).toPass({ timeout: 90_000 })
  return app.page()
}

/** Sets the list of calls as the app's page does, and waits until the shell has it. */
export async function listCalls(page: Page, ...calls: object[]): Promise<void> {
  await page.evaluate(async list => {
    const { setValue, getValue } = Object(window.vantri).sharedVariables
    setValue('CallList', list)
    // The shell handles the messages of a page in order.
    await getValue('CallList')
  }, calls)
}

export const getMessagesFromShell = (page: Page) => page.evaluate(() => receivedMessages)
