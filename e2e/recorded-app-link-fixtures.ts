// Fixtures for journeys in which a web page opens the desktop app with a link. The browser passes such links to the
// system without asking, and a script in place of `xdg-open` records them.
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from '@playwright/test'
import { getChromiumLaunchOptions } from '../stage/chromium'
import { test as base, expect, runWithMissingTextCheck } from './fixtures'

interface AppLinks {
  /** The folder of the browser's profile. */
  profile: string
  /** Returns the links that the browser has passed to the system so far. */
  readOpenedLinks: () => string[]
}

export const test = base.extend<AppLinks>({
  profile: async ({ service }, use, info) => {
    info.skip(process.platform !== 'linux', 'Other systems would open the app itself.')
    const profile = info.outputPath('profile')
    mkdirSync(join(profile, 'Default'), { recursive: true })
    const allowed = { [service.webUrl]: { vantri: true } }
    const preferences = { protocol_handler: { allowed_origin_protocol_pairs: allowed } }
    writeFileSync(join(profile, 'Default/Preferences'), JSON.stringify(preferences))
    const opener = `#!/bin/sh\necho "$1" >> '${join(profile, 'opened')}'\n`
    writeFileSync(join(profile, 'xdg-open'), opener, { mode: 0o755 })
    await use(profile)
    rmSync(profile, { recursive: true, force: true })
  },
  context: async ({ profile, userAgent }, use) => {
    const env = { ...process.env, PATH: `${profile}${delimiter}${process.env.PATH}` }
    const context = await chromium.launchPersistentContext(profile, {
      ...getChromiumLaunchOptions(),
      env,
      ...(userAgent && { userAgent }),
    })
    await runWithMissingTextCheck(context, use)
    await context.close()
  },
  readOpenedLinks: async ({ profile }, use) => {
    const file = join(profile, 'opened')
    await use(() => (existsSync(file) ? readFileSync(file, 'utf8').trim().split('\n') : []))
  },
})

export { expect }
