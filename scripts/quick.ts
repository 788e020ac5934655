// `npm run quick`: checks a change of one feature. It runs lint, house and types, and the unit tests that the changes
// since main affect. `npm test` runs everything.
import { runCheckCommand } from './check'

const isBrief = true
const results = await Promise.all([
  runCheckCommand('format and lint', 'biome', ['ci'], { isBrief }),
  runCheckCommand('house', 'tsx', ['scripts/house.ts'], { isBrief }),
  runCheckCommand('types', 'tsc', ['--noEmit'], { isBrief }),
  runCheckCommand('unit tests', 'vitest', ['run', '--changed=main', '--passWithNoTests', '--reporter=dot'], {
    isBrief,
  }),
])
process.exitCode = results.every(Boolean) ? 0 : 1
