/*
 * Puts a shell script that prints a version into a temporary folder, the only one on `PATH`, and
 * checks that the search accepts major version 156 but not 150.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { findHeadlessShell } from './executable'

let folder = ''
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'programs-'))
  vi.stubEnv('PATH', folder)
  vi.stubEnv('CHROMIUM_PATH', '')
})
afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(folder, { recursive: true })
})

// Windows can't run the script that stands in for the headless build.
it.skipIf(process.platform === 'win32').each([
  ['150.0.7871.100', false],
  ['156.0.8078.159', true],
])('uses the headless build %s: %s', (version, isUsed) => {
  const path = join(folder, 'chromium-headless-shell')
  // The mode makes the script executable, which the search requires.
  writeFileSync(path, `#!/bin/sh\necho 'Chromium ${version}'\n`, { mode: 0o755 })
  expect(findHeadlessShell()).toBe(isUsed ? path : undefined)
})
