// Analytics and crash reports ignore automated browsers. These fixtures make the browser look like that of a user.
import { devices } from '@playwright/test'
import { getChromiumLaunchOptions } from '../stage/chromium'
import { test as base, expect } from './fixtures'

export { expect }

export const test = base.extend({
  userAgent: devices['Desktop Chrome'].userAgent,
  // The headless build identifies itself to every page.
  launchOptions: [
    getChromiumLaunchOptions(['--disable-blink-features=AutomationControlled']),
    { scope: 'worker' },
  ],
})
