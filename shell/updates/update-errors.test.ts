import { beforeEach, expect, it } from 'vitest'
import { findStagingFolderInError } from './staging-errors'
import { UpdateErrorHandler } from './update-errors'

let events: string[]
let errors: UpdateErrorHandler

beforeEach(() => {
  events = []
  errors = new UpdateErrorHandler({
    clear: async folder => void events.push(`clear ${folder}`),
    checkAgain: () => void events.push('check'),
    showError: () => void events.push('error'),
    offerManualInstallation: () => void events.push('blocked'),
    report: () => void events.push('report'),
    addBreadcrumb: () => {},
  })
})

it('offers a manual installation from the third consecutive error on, and reports that one', () => {
  for (const text of ['one', 'two', 'three', 'four']) {
    errors.startCheck()
    const error = new Error(text)
    errors.handleError(error, text)
    // The library reports the same error again, as the rejection of the download.
    errors.handleError(error)
  }
  expect(events).toEqual(['error', 'error', 'report', 'blocked', 'blocked'])
  errors.resetCount()
  errors.handleError(new Error('five'))
  expect(events.at(-1)).toBe('error')
})

it('repeats a damaged download once, and again only after a successful one', async () => {
  const createDamageError = () =>
    new Error("ENOENT: no such file, open '/Users/a/Caches/vantri.ShipIt/update.zip'")
  errors.handleError(createDamageError())
  await Promise.resolve()
  await expect.poll(() => events).toEqual(['clear /Users/a/Caches/vantri.ShipIt', 'error', 'check'])
  errors.handleError(createDamageError())
  expect(events.at(-1)).toBe('blocked')
  errors.allowRetry()
  errors.handleError(new Error('The code is not signed at all'))
  expect(events.at(-2)).toBe('clear undefined')
})

it.each([
  [
    'EBUSY: locked, C:\\Users\\a b\\vantri-updater\\pending\\setup.exe',
    'C:\\Users\\a b\\vantri-updater\\pending',
  ],
  ['open "/Library/Caches/x.ShipIt/update" failed', '/Library/Caches/x.ShipIt'],
  ['EBUSY: locked, C:\\Users\\a\\pending\\setup.exe', undefined],
])('reads the download folder from %s', (text, folder) => {
  expect(findStagingFolderInError(text)).toBe(folder)
})
