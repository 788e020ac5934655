// Crash reports from headless browsers are dropped, and analytics may ignore automated ones. With these fixtures, tests
// run in a browser that looks like a normal Chrome.
import { devices } from '@playwright/test'
import { getChromiumLaunchOptions } from '../stage/chromium'
import { test as base, expect } from './fixtures'

export { expect }

export const test = base.extend({
  userAgent: devices['Desktop Chrome'].userAgent,
  // Without this switch, `navigator.webdriver` shows each page that the browser is automated.
  launchOptions: [
    getChromiumLaunchOptions(['--disable-blink-features=AutomationControlled']),
    { scope: 'worker' },
  ],
})
