/*
 * Checks when `connectCallers` asks the user first and when it connects at once. The tests put
 * calls into the call list, pass a spy as `connect`, and read the question from
 * `confirmationDialogAtom` in jotai's default store, the store that `connectCallers` subscribes to
 * as well. No dialog is rendered, so the tests call its `onConfirm` themselves.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { LINES_KEY_PREFIX } from '@/core/cache/query-keys'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { appI18n } from '@/core/texts/app-i18n'
import { removeCall, updateCall } from '@/telephony/calls/call-list'
import { closeConfirmationDialog, confirmationDialogAtom } from '@/ui/dialog/confirmation'
import type { PhoneCall } from '../../bridge/calls'
import { connectCallers } from './connect-callers'
import { clearMockCalls, mockCalls } from './mock-calls'

const store = getDefaultStore()

// The question, the calls, the session and the query cache outlive a test, so anything left over
// would change the result of the next one.
afterEach(() => {
  closeConfirmationDialog()
  clearMockCalls()
  store.set(userSessionDataAtom, {})
  queryClient.clear()
})

const lena = { name: 'Lena Hartog', isOnHold: true }

it.each<[string, Partial<PhoneCall>, string | undefined]>([
  ['another patient', { name: 'Omar Reyes' }, 'Connect Lena Hartog & Omar Reyes with each other?'],
  [
    'a patient from a parking lot',
    { name: 'Parking 1', number: '5901', direction: 'outbound', isUnparked: true },
    'Connect Lena Hartog & Parking 1 with each other?',
  ],
  ['a colleague who has called', { number: '1003' }, undefined],
  ['a doctor whom the user has dialed', { direction: 'outbound' }, undefined],
])('asks before it connects a patient with %s, or connects them at once', (_whom, other, question) => {
  store.set(userSessionDataAtom, { pbxId: 7 })
  // The line is cached under the same ID 7 as the session's `pbxId`. That makes the call from 1003
  // a colleague's, which leaves Lena as the only outside caller, below the limit of two.
  queryClient.setQueryData([...LINES_KEY_PREFIX, 7], { results: [{ number: 1003, name: 'Mia' }] })
  mockCalls({ lena, other })
  const connect = vi.fn()
  connectCallers(['lena', 'other'], connect)
  const dialog = store.get(confirmationDialogAtom)
  // Without a question there is no dialog, so the message is `undefined` and `connect` has already
  // run once.
  expect([dialog?.getTexts(appI18n.t).message, connect.mock.calls.length]).toEqual([
    question,
    question ? 0 : 1,
  ])
  // Does nothing in the rows without a question, so the last check covers both ways: one
  // connection, either at once or after the confirmation.
  dialog?.onConfirm?.()
  expect(connect).toHaveBeenCalledExactlyOnceWith(['lena', 'other'])
})

it('closes the question if a caller hangs up, and then connects no one', () => {
  mockCalls({ lena, omar: {} })
  const connect = vi.fn()
  connectCallers(['lena', 'omar'], connect)
  const dialog = store.get(confirmationDialogAtom)
  // This changes the call list too, but both calls still exist, so the same question must stay
  // open.
  updateCall('lena', { isMuted: true })
  expect(store.get(confirmationDialogAtom)).toBe(dialog)
  removeCall('omar')
  expect(store.get(confirmationDialogAtom)).toBeNull()
  // The handler was kept from before the question closed, and it must check the calls again by
  // itself.
  dialog?.onConfirm?.()
  expect(connect).not.toHaveBeenCalled()
})
