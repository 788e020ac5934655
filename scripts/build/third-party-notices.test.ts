import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { collectNotices } from './third-party-notices.ts'

it('includes the packages that a library loads if they are installed, but no tools', () => {
  const root = mkdtempSync(join(tmpdir(), 'notices-'))
  const tool = { version: '1.0.0', license: 'MIT', dev: true }
  const packages = {
    '': {},
    'node_modules/library': { version: '2.0.0', license: 'MIT', peerDependenciesMeta: { colors: {} } },
    'node_modules/colors': { ...tool, dependencies: { flags: '1' } },
    'node_modules/colors/node_modules/flags': tool,
    'node_modules/flags': { ...tool, version: '3.0.0' },
    'node_modules/compiler': { ...tool, dependencies: { colors: '1' } },
  }
  writeFileSync(join(root, 'package-lock.json'), JSON.stringify({ packages }))
  const notices = collectNotices(root)
  rmSync(root, { recursive: true })
  expect(notices).toBe('library 2.0.0\ncolors 1.0.0\nflags 1.0.0\n\nLicence: MIT\n')
})
