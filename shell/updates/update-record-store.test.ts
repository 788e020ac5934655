import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { UpdateRecordStore } from './update-record-store'

const ENVIRONMENT = { elevationRequired: false, userIsAdmin: true }

let folder = ''
let reportedOutcomes: unknown[]
beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  folder = mkdtempSync(join(tmpdir(), 'records-'))
  reportedOutcomes = []
})
afterEach(() => rmSync(folder, { recursive: true }))

/** Creates the records as the next start of the app would, in the given version. */
function start(version: string): UpdateRecordStore {
  const records = new UpdateRecordStore({
    dataFolder: folder,
    version,
    isWindows: true,
    onOutcome: ({ status, attempt }, isFirst) => void reportedOutcomes.push([status, attempt, isFirst]),
  })
  records.resolve()
  return records
}
const file = () => join(folder, 'pending-update.json')
const readRecord = () => JSON.parse(readFileSync(file(), 'utf8'))

it('returns once that an update was applied, and forgets it after the next update', () => {
  const first = start('1.1.4')
  first.setPendingUpdate('1.2.0', folder)
  first.setReason('restart_to_update')
  first.write(ENVIRONMENT, false)
  writeFileSync(join(folder, 'install-status.txt'), 'installed')

  const next = start('1.2.0')
  expect(next.consumeOutcome()).toMatchObject({
    status: 'applied',
    fromVersion: '1.1.4',
    quitReason: 'restart_to_update',
    installerResult: 'installed',
    userIsAdmin: true,
  })
  expect([next.consumeOutcome(), next.pendingVersion, existsSync(file())]).toEqual([null, undefined, false])
  expect(existsSync(join(folder, 'install-status.txt'))).toBe(false)
  expect(start('1.2.0').consumeOutcome()).toBeNull()
  start('1.3.0')
  start('1.2.0')
  expect(reportedOutcomes).toEqual([
    ['applied', 1, true],
    ['applied', 1, false],
  ])
})

it('tries an update three times, and returns only the first failure', () => {
  start('1.1.4').setPendingUpdate('1.2.0', folder)
  const first = start('1.1.4')
  first.setPendingUpdate('1.2.0', folder)
  first.write(ENVIRONMENT, true)
  const outcomes = [2, 3, 4].map(attempt => {
    const records = start('1.1.4')
    const outcome = records.consumeOutcome()
    records.write(ENVIRONMENT, true)
    return [outcome?.installerResult, existsSync(file()) && readRecord().attempt === attempt]
  })
  expect(outcomes).toEqual([
    ['not_started', true],
    [undefined, true],
    [undefined, false],
  ])
})

it('records no update that will not be installed, and ignores an invalid record', () => {
  const records = start('1.1.4')
  records.write(ENVIRONMENT, true)
  records.setPendingUpdate('1.2.0', folder)
  records.write(ENVIRONMENT, false)
  expect(existsSync(file())).toBe(false)
  writeFileSync(file(), '{"toVersion":7}')
  expect([start('1.1.4').consumeOutcome(), existsSync(file())]).toEqual([null, false])
})
