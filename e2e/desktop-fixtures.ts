// The desktop app as it is installed: a folder with its manifest, the shell's scripts and the pages.
import { cp, mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import type { Page } from '@playwright/test'
import { type DesktopApp, startDesktopApp } from '../desktop-stand-in/desktop-app'
import { test as base } from './fixtures'

interface Installation {
  /** The real pages, or the text of one that stands for them all. */
  page?: 'real' | string
  manifest?: Record<string, unknown>
  args?: string[]
}

interface Desktop {
  install: (installation?: Installation) => Promise<DesktopApp>
}

export const test = base.extend<Desktop>({
  install: async ({ service }, use) => {
    const home = await mkdtemp(join(tmpdir(), 'installed-'))
    const started: DesktopApp[] = []
    await use(async ({ page = TEST_PAGE, manifest, args = [] } = {}) => {
      const resources = await mkdtemp(join(home, 'resources-'))
      const root = join(resources, 'app')
      const dist = resolve(import.meta.dirname, '../dist')
      await cp(join(dist, 'shell'), join(root, 'shell'), { recursive: true })
      await mkdir(join(root, 'renderer'))
      if (page === 'real') await cp(join(dist, 'renderer'), join(root, 'renderer'), { recursive: true })
      // The local service's own host puts the addresses of this run into the page.
      const html = page === 'real' ? await (await fetch(service.webUrl)).text() : page
      await writeFile(join(root, 'renderer/index.html'), html)
      const deployment = {
        startupMessages: `${service.webUrl}/startup-messages.json`,
        serverTime: service.webUrl,
      }
      const facts = { version: '1.1.4', productName: 'Vantri Vavov', deployment, ...manifest }
      await writeFile(join(root, 'package.json'), JSON.stringify(facts))
      const app = await startDesktopApp({
        entry: join(root, 'shell/main.mjs'),
        resources,
        appData: home,
        args,
      })
      started.push(app)
      return app
    })
    await Promise.all(started.map(app => app.kill()))
    await rm(home, { recursive: true, maxRetries: 5 })
  },
})

export { expect } from './fixtures'

/** Listens to the shell as the app's own page does once somebody has signed in, and writes down what it hears. */
const TEST_PAGE = `<!doctype html><title>Test page</title><body><script>
  told = []
  for (const notice of ['deep-link', 'global-copy-number-hotkey-result']) {
    vantri.receive(notice, value => told.push(notice + ' ' + value))
  }
  vantri.invoke('deep-link:take-launch-url').then(link => link && told.push('launched with ' + link))
</script>`

declare global {
  /** What the test page told from the shell. */
  var told: string[]
}

export const readTold = (page: Page) => page.evaluate(() => told)
