/*
 * Checks the session record against the text in `localStorage`, which is what windows share. The
 * tests change the stored text directly to act as another window, then read or update the atom and
 * compare both sides. Two logger methods are replaced by silent spies, so the tests can check what
 * was reported.
 */
import { act, renderHook } from '@testing-library/react'
import { getDefaultStore, useAtomValue } from 'jotai'
import { beforeEach, expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { clearUserSession, userSessionDataAtom } from './user-session-record'

const KEY = 'user-session-data'
const store = getDefaultStore()
const errors = vi.spyOn(Logger.prototype, 'error').mockImplementation(() => {})
const warnings = vi.spyOn(Logger.prototype, 'warn').mockImplementation(() => {})

beforeEach(() => {
  errors.mockClear()
  warnings.mockClear()
})

function changeInOtherWindow(text: string | null) {
  if (text === null) localStorage.removeItem(KEY)
  else localStorage.setItem(KEY, text)
  // A browser sends storage events only to other windows, so this one must dispatch its own.
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key: KEY, newValue: text })))
}

it('follows other windows to another PBX, but ignores an empty, removed or invalid record', () => {
  localStorage.setItem(KEY, '{"pbxId":7}')
  const { result } = renderHook(() => useAtomValue(userSessionDataAtom))
  expect(result.current).toEqual({ pbxId: 7 })
  changeInOtherWindow('{"pbxId":8}')
  // Each of these texts is read as an empty record, which the subscription doesn't pass on, so PBX
  // 8 stays.
  for (const text of ['{}', null, '{"pbxId":']) changeInOtherWindow(text)
  expect(result.current).toEqual({ pbxId: 8 })
})

it('keeps changes that another window has just stored, including its PBX', () => {
  store.set(userSessionDataAtom, { pbxId: 7, currentUserExtensionId: 1 })
  // No event follows, so the atom still holds extension 1. The update function must get the stored
  // 2 instead.
  localStorage.setItem(KEY, '{"pbxId":7,"currentUserExtensionId":2}')
  store.set(userSessionDataAtom, session => ({ ...session, isErrored: false }))
  expect(JSON.parse(localStorage.getItem(KEY) ?? '')).toMatchObject({ currentUserExtensionId: 2 })

  const write = vi.spyOn(Storage.prototype, 'setItem')
  // The copy gives the same JSON text, so nothing is written.
  store.set(userSessionDataAtom, session => ({ ...session }))
  expect(write).not.toHaveBeenCalled()
  write.mockRestore()

  localStorage.setItem(KEY, '{"pbxId":8,"currentUserExtensionId":3}')
  store.set(userSessionDataAtom, session => ({ ...session, isErrored: true }))
  expect(store.get(userSessionDataAtom)).toMatchObject({ pbxId: 8, currentUserExtensionId: 3 })
})

it('logs an error if the record becomes empty without a sign-out', () => {
  store.set(userSessionDataAtom, { pbxId: 7, isErrored: false })
  clearUserSession()
  expect([localStorage.getItem(KEY), errors.mock.calls.length]).toEqual(['{}', 0])

  // The sign-out has also emptied the last filled record. Without a new one, only the second error
  // would be logged.
  store.set(userSessionDataAtom, { pbxId: 7, isErrored: false })
  store.set(userSessionDataAtom, {})
  expect(errors.mock.calls.map(([message]) => message)).toEqual([
    'user-session-data became empty unexpectedly',
    'setUserState({}) called - empty object being written to localStorage',
  ])
  expect(errors.mock.calls[0]?.[2]).toMatchObject({ previousState: { pbxId: 7 }, currentState: {} })
})

it('reads an invalid record as empty, and warns if a user is signed in', () => {
  // The warning depends on this token. Without it, only the parse error is logged.
  localStorage.setItem('authData', '{"appSessionJwts":{"access_token":"a.b.c","refresh_token":"r"}}')
  localStorage.setItem(KEY, '{"pbxId":')
  const { result } = renderHook(() => useAtomValue(userSessionDataAtom))
  expect(result.current).toEqual({})
  expect(warnings).toHaveBeenCalledWith(
    'user-session-data parse error but auth token exists - recovery may be needed',
  )
})
