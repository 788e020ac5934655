/*
 * Tests the comparison and its daily report on real files. Each test gets a new temporary folder
 * with one unpacked file of 3 bytes. `list` writes a manifest into it and compares at once.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { compareInstalledFiles, reportDifferencesOnceADay } from './compare-installed-files'

let folder = ''
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'package-'))
  mkdirSync(join(folder, 'app.asar.unpacked/sdk'), { recursive: true })
  writeFileSync(join(folder, 'app.asar.unpacked/sdk/a.node'), 'abc')
})
afterEach(() => rmSync(folder, { recursive: true }))

const list = (files: unknown) => {
  writeFileSync(join(folder, 'unpacked-manifest.json'), JSON.stringify({ files }))
  return compareInstalledFiles(folder)
}

it('compares the files with the list of the build', async () => {
  // This has to run before the first use of `list`, because ENOENT comes from the manifest that
  // doesn't exist yet.
  expect(await compareInstalledFiles(folder)).toEqual({ status: 'unverifiable', reason: 'ENOENT' })
  expect(await list(undefined)).toMatchObject({ reason: 'malformed manifest' })
  // A size of null requires only that the file exists.
  expect(await list({ 'sdk/a.node': null })).toEqual({ status: 'complete', fileCount: 1 })
  expect(await list({ 'sdk/a.node': 4, 'sdk/b.node': 1 })).toMatchObject({
    status: 'incomplete',
    fileCount: 2,
    missing: ['sdk/b.node'],
    resized: ['sdk/a.node'],
  })
})

it('reports the same problem of a version once a day, and again after it was fixed', async () => {
  const report = vi.fn()
  const file = join(folder, 'report.json')
  const incomplete = await list({ gone: 1 })
  const complete = await list({ 'sdk/a.node': 3 })
  // The calls share the report file, so their order matters. Clearing the mock makes each result
  // count one call only.
  const check = async (result: typeof incomplete, hour: number, version = '1.1.4') => {
    report.mockClear()
    await reportDifferencesOnceADay(result, { file, version, now: hour * 3_600_000, report })
    return report.mock.calls.length
  }
  // Hour 25 is exactly 24 hours after the report of hour 1, which is no longer within the day.
  expect([await check(incomplete, 1), await check(incomplete, 2), await check(incomplete, 25)]).toEqual([
    1, 0, 1,
  ])
  expect([await check(incomplete, 26, '1.2.0'), await check(complete, 27, '1.2.0')]).toEqual([1, 0])
  // Only 2 hours have passed since the report of hour 26, but the complete result has deleted the
  // file.
  expect(await check(incomplete, 28, '1.2.0')).toBe(1)
})
