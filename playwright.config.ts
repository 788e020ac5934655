import { defineConfig } from '@playwright/test'
import { headlessShellOptions } from './stage/chromium'

// The workers inherit it.
process.env.JOURNEYS_STARTED_AT ??= String(Date.now())

export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.journey.ts',
  outputDir: '.cache/journeys',
  // On a busy machine a page that takes one second takes ten.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  fullyParallel: true,
  workers: 6,
  use: {
    launchOptions: headlessShellOptions(),
    screenshot: 'only-on-failure',
    // Recording takes a quarter of the time: a retry records, and `--trace=on` does.
    trace: 'on-first-retry',
  },
})
