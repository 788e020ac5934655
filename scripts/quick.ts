// `npm run quick`: checks a change of one feature. It runs lint, house and types, and the unit tests that the changes
// since main affect. `npm test` runs everything.
import { run } from './check'

const isBrief = true
const results = await Promise.all([
  run('format and lint', 'biome', ['ci'], { isBrief }),
  run('house', 'tsx', ['scripts/house.ts'], { isBrief }),
  run('types', 'tsc', ['--noEmit'], { isBrief }),
  run(
    'unit tests',
    'vitest',
    ['run', '--changed=main', '--passWithNoTests', '--silent=passed-only', '--reporter=dot'],
    { isBrief },
  ),
])
process.exitCode = results.every(Boolean) ? 0 : 1
