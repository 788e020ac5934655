import { defineConfig } from '@playwright/test'
import { chromiumOptions } from './scripts/chromium'

export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.journey.ts',
  outputDir: '.cache/journeys',
  timeout: 60_000,
  expect: { timeout: 10_000 },
  fullyParallel: true,
  workers: 4,
  // A machine that is busy with something else may fail a journey once; the report names those that needed it.
  retries: process.env.CI ? 2 : 0,
  use: {
    launchOptions: chromiumOptions(),
    screenshot: 'only-on-failure',
    trace: 'retain-on-failure',
  },
})
