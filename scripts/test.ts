// `npm test`: every check of the project.
// The last line tells how many passed and how many failed.
import { spawn } from 'node:child_process'
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { resolve } from 'node:path'

const home = resolve(import.meta.dirname, '..')
const results = resolve(home, '.cache/test-results')

interface Count {
  passed: number
  failed: number
}

function run(
  name: string,
  command: string,
  args: string[],
  environment: Record<string, string> = {},
): Promise<boolean> {
  const started = Date.now()
  return new Promise(done => {
    const child = spawn(resolve(home, 'node_modules/.bin', command), args, {
      cwd: home,
      env: { ...process.env, ...environment },
      shell: process.platform === 'win32',
    })
    let output = ''
    child.stdout.on('data', chunk => {
      output += chunk
    })
    child.stderr.on('data', chunk => {
      output += chunk
    })
    child.on('close', code => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1)
      console.log(`\n━━ ${name}: ${code === 0 ? 'passed' : 'FAILED'} in ${seconds} s\n${output.trim()}`)
      done(code === 0)
    })
  })
}

const asCount = (passed: boolean): Count => ({ passed: Number(passed), failed: Number(!passed) })

/** A test run counts its tests; one that broke before it could report counts as one failure. */
function countTests(passed: boolean, report: string, read: (report: never) => Count): Count {
  try {
    const count = read(JSON.parse(readFileSync(resolve(results, report), 'utf8')) as never)
    return passed || count.failed > 0 ? count : { ...count, failed: 1 }
  } catch {
    return asCount(false)
  }
}

async function runUnitTests(): Promise<Count> {
  const file = resolve(results, 'unit.json')
  const passed = await run('unit tests', 'vitest', [
    'run',
    '--reporter=dot',
    '--reporter=json',
    `--outputFile=${file}`,
  ])
  return countTests(passed, 'unit.json', (report: { numPassedTests: number; numFailedTests: number }) => ({
    passed: report.numPassedTests,
    failed: report.numFailedTests,
  }))
}

async function runJourneys(): Promise<Count> {
  const passed = await run('journeys', 'playwright', ['test', '--reporter=list,json'], {
    PLAYWRIGHT_JSON_OUTPUT_FILE: resolve(results, 'journeys.json'),
  })
  return countTests(
    passed,
    'journeys.json',
    (report: { stats: { expected: number; flaky: number; unexpected: number } }) => ({
      passed: report.stats.expected + report.stats.flaky,
      failed: report.stats.unexpected,
    }),
  )
}

rmSync(results, { recursive: true, force: true })
mkdirSync(results, { recursive: true })

// The tests come after the checks, and the journeys last: each has the machine to itself, so that none is late.
const counts = await Promise.all([
  run('format and lint', 'biome', ['ci']).then(asCount),
  run('house', 'tsx', ['scripts/house.ts']).then(asCount),
  run('types', 'tsc', ['--noEmit']).then(asCount),
  run('production build', 'vite', ['build']).then(asCount),
  run('build with the kit', 'vite', ['build', '--mode', 'kit']).then(asCount),
  run('build of the phone alone', 'vite', ['build', '--mode', 'phone']).then(asCount),
  run('build of the desktop shell', 'vite', ['build', '--config', 'shell/build.config.ts']).then(asCount),
])
counts.push(await runUnitTests(), await runJourneys())

const sum = (key: keyof Count) => counts.reduce((total, count) => total + count[key], 0)
console.log(`\n${sum('passed')} passed, ${sum('failed')} failed`)
process.exitCode = sum('failed') === 0 ? 0 : 1
