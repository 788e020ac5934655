// `npm test`: every check of the project.
// The last line reports how many tests passed and how many failed.
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { relative, resolve } from 'node:path'
import { findChromium } from '../desktop-stand-in/chromium/executable'
import { PBX_PORT } from '../renderer/core/platform/content-security-policy'
import { home, runCheckCommand, type Tool } from './check'
import { isPortFree } from './ports'

const results = resolve(home, '.cache/test-results')

interface Count {
  passed: number
  failed: number
  /** Printed again at the end, because a long run scrolls them out of view. */
  failures: string[]
  /** Tests that this machine can't run. */
  skipped?: string[]
}

const toCount = (passed: boolean): Count => ({
  passed: Number(passed),
  failed: Number(!passed),
  failures: [],
})
/** Runs a check without tests, and counts it as one test. */
const check = async (name: string, tool: Tool, args: string[]): Promise<Count> => {
  const passed = await runCheckCommand(name, tool, args, { isBrief: true })
  return { ...toCount(passed), failures: passed ? [] : [name] }
}

function readReport<Report>(name: string): Report | undefined {
  try {
    return JSON.parse(readFileSync(resolve(results, name), 'utf8'))
  } catch {
    return undefined
  }
}

/** Counts the tests of a run. A run that ended before it could report counts as one failure. */
function countTests<Report>(passed: boolean, name: string, read: (report: Report) => Count): Count {
  const report = readReport<Report>(name)
  if (!report) return { ...toCount(false), failures: [`The run behind ${name}, which wrote none`] }
  const count = read(report)
  return passed || count.failed > 0 ? count : { ...count, failed: 1, failures: [`The run behind ${name}`] }
}

async function runUnitTests(): Promise<Count> {
  const count = await runVitest('unit.json')
  const files = findFailedFiles('unit.json')
  // Failed files run once more. They run whole, because their tests build on each other.
  if (files.length === 0) return count
  console.log(`\nOnce more, since they failed:\n  ${count.failures.join('\n  ')}`)
  const { failed, failures } = await runVitest('unit-again.json', files)
  return { ...count, passed: count.passed + count.failed - failed, failed, failures }
}

async function runVitest(reportName: string, files: string[] = []): Promise<Count> {
  const passed = await runCheckCommand(files.length > 0 ? 'unit tests once more' : 'unit tests', 'vitest', [
    'run',
    '--reporter=dot',
    '--reporter=json',
    `--outputFile=${resolve(results, reportName)}`,
    ...files,
  ])
  return countTests(passed, reportName, (report: UnitReport) => ({
    passed: report.numPassedTests,
    failed: report.numFailedTests,
    failures: listTests(report, 'failed'),
    skipped: listTests(report, 'skipped'),
  }))
}

function findFailedFiles(reportName: string): string[] {
  const { testResults = [] } = readReport<UnitReport>(reportName) ?? {}
  return testResults.filter(({ status }) => status === 'failed').map(({ name }) => name)
}

const listTests = ({ testResults }: UnitReport, requestedStatus: string) =>
  testResults.flatMap(({ name, assertionResults }) =>
    assertionResults
      .filter(({ status }) => status === requestedStatus)
      .map(({ fullName }) => `${relative(home, name)}: ${fullName}`),
  )

interface UnitReport {
  numPassedTests: number
  numFailedTests: number
  testResults: { name: string; status: string; assertionResults: { fullName: string; status: string }[] }[]
}

async function runJourneys(): Promise<Count> {
  // A journey may fail on a busy machine, so it is retried up to twice. The report names those that needed a retry.
  const passed = await runCheckCommand(
    'journeys',
    'playwright',
    ['test', '--retries=2', '--reporter=dot,json'],
    {
      environment: { PLAYWRIGHT_JSON_OUTPUT_FILE: resolve(results, 'journeys.json') },
    },
  )
  return countTests(passed, 'journeys.json', ({ stats, suites }: JourneyReport) => ({
    passed: stats.expected + stats.flaky,
    failed: stats.unexpected,
    failures: suites.flatMap(findFailures),
  }))
}

interface JourneyReport {
  stats: { expected: number; flaky: number; unexpected: number }
  suites: JourneySuite[]
}

interface JourneySuite {
  title: string
  specs: { title: string; file: string; ok: boolean }[]
  suites?: JourneySuite[]
}

function findFailures({ specs, suites = [] }: JourneySuite): string[] {
  const failed = specs.filter(({ ok }) => !ok).map(({ file, title }) => `${file}: ${title}`)
  return [...failed, ...suites.flatMap(findFailures)]
}

// A Mac has only one address for PBXs, so the tests would wait for the one of `npm start`.
if (process.platform === 'darwin' && !(await isPortFree(PBX_PORT))) {
  console.error(`Port ${PBX_PORT} is in use. End the other program first, such as \`npm start\`.`)
  process.exit(1)
}
rmSync(results, { recursive: true, force: true })
mkdirSync(results, { recursive: true })
if (!findChromium()) {
  console.log(
    'The journeys will fail without Chromium. Install Chromium, Chrome or Edge, or set CHROMIUM_PATH to its program.',
  )
}

// The tests run after the checks, and the journeys last. Each has the machine to itself, so that none is slow.
const counts = await Promise.all([
  check('format and lint', 'biome', ['ci']),
  check('house', 'tsx', ['scripts/house.ts']),
  check('types', 'tsc', ['--noEmit']),
  check('production build', 'vite', ['build']),
  check('build with the kit', 'vite', ['build', '--mode', 'kit']),
  check('build of the phone alone', 'vite', ['build', '--mode', 'phone']),
  check('build of the desktop shell', 'vite', ['build', '--config', 'shell/build.config.ts']),
])
counts.push(await runUnitTests(), await runJourneys())

const sum = (key: 'passed' | 'failed') => counts.reduce((total, count) => total + count[key], 0)
const skipped = counts.flatMap(count => count.skipped ?? [])
if (skipped.length > 0) console.log(`\nSkipped, see "Packages" in README.md:\n  ${skipped.join('\n  ')}`)
const failures = counts.flatMap(count => count.failures)
if (failures.length > 0) console.log(`\nFailed:\n  ${failures.join('\n  ')}`)
console.log(`\n${sum('passed')} passed, ${sum('failed')} failed`)
process.exitCode = sum('failed') === 0 ? 0 : 1
