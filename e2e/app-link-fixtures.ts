// For journeys that lead from a web page into the desktop app. The browser follows such a link without the question
// that nobody could answer here, and what it would have the system open is noted instead.

import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from '@playwright/test'
import { chromiumOptions } from '../stage/chromium'
import { test as base, checkTexts, expect } from './fixtures'

interface AppLinks {
  /** The browser's own folder. */
  profile: string
  /** The links that the system was asked to open so far. */
  readOpened: () => string[]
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
      ...chromiumOptions(),
      env,
      ...(userAgent && { userAgent }),
    })
    await checkTexts(context, use)
    await context.close()
  },
  readOpened: async ({ profile }, use) => {
    const file = join(profile, 'opened')
    await use(() => (existsSync(file) ? readFileSync(file, 'utf8').trim().split('\n') : []))
  },
})

export { expect }
