import { defineConfig } from '@playwright/test'
import { getHeadlessShellLaunchOptions } from './stage/chromium'

// The worker processes inherit this variable.
process.env.JOURNEYS_STARTED_AT ??= String(Date.now())

export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.journey.ts',
  outputDir: '.cache/journeys',
  // On a busy machine, a page may load ten times slower.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  fullyParallel: true,
  workers: 6,
  use: {
    launchOptions: getHeadlessShellLaunchOptions(),
    screenshot: 'only-on-failure',
    // Recording takes a quarter of the time, so only retries are recorded. `--trace=on` records every run.
    trace: 'on-first-retry',
  },
})
