// Analytics and crash reports leave out browsers that are steered by a program; these look like anybody's.
import { devices } from '@playwright/test'
import { chromiumOptions } from '../stage/chromium'
import { test as base, expect } from './fixtures'

export { expect }

export const test = base.extend({
  userAgent: devices['Desktop Chrome'].userAgent,
  // The headless build tells every page that it is one.
  launchOptions: [chromiumOptions(['--disable-blink-features=AutomationControlled']), { scope: 'worker' }],
})
