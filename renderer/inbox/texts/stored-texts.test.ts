import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reloadAfterSignOut } from '@/core/session/reload-after-sign-out'
import { storeIndexedDbRecord } from '@/core/storage/indexed-db-records'
import { deleteStoredText, storeTextUnlessSentSoon, updateStoredText } from './stored-texts'

vi.mock('@/core/storage/indexed-db-records', () => ({
  RecordDatabaseName: {},
  storeIndexedDbRecord: vi.fn(async () => {}),
  updateIndexedDbRecords: vi.fn(async () => {}),
  deleteIndexedDbRecord: vi.fn(async () => {}),
}))

const TEXT = { uuid: 'a', threadId: 5, body: 'Are you coming?', created_at: '2027-01-04T09:00:00Z' }

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(storeIndexedDbRecord).mockClear()
})
afterEach(async () => {
  await deleteStoredText(TEXT.uuid)
  vi.useRealTimers()
})

it.each([
  ['the text is sent within two seconds', () => deleteStoredText(TEXT.uuid), []],
  [
    'the text changes before it is stored',
    () => updateStoredText(TEXT.uuid, { previousMessageId: 50 }),
    [{ ...TEXT, previousMessageId: 50 }],
  ],
  // The last case, because the page stays signed out.
  ['the user logs out', reloadAfterSignOut, []],
])('stores the latest version of a text that is not sent soon: %s', async (_what, act, expected) => {
  storeTextUnlessSentSoon(TEXT)
  await act()
  await vi.advanceTimersByTimeAsync(2_000)
  expect(vi.mocked(storeIndexedDbRecord).mock.calls.map(([, , text]) => text)).toEqual(expected)
})
