/*
 * Exercises the plain read and write helpers, then the React hook built on them. The steps share
 * the keys `menu` and `popup`, so each assertion depends on the writes before it.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import {
  readLocalStorageField,
  readLocalStorageValue,
  useLocalStorageState,
  writeLocalStorageField,
  writeLocalStorageValue,
} from './local-storage'
import { parseStoredBoolean, parseStoredNumber, parseStoredString } from './stored-value-parsers'

it('reads and writes values and single fields, and replaces invalid entries', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const readMenu = () => readLocalStorageValue('menu', 'users', parseStoredString)
  const readSize = (key: string) => readLocalStorageField(key, 'size', 3, parseStoredNumber)
  expect([readMenu(), readSize('popup')]).toEqual(['users', 3])

  writeLocalStorageValue('menu', 'devices')
  writeLocalStorageField('popup', 'corner', 'left')
  // The object now exists with only `corner`, so the missing field gives undefined rather than the
  // initial 3.
  expect(readSize('popup')).toBeUndefined()
  writeLocalStorageField('popup', 'size', 4)
  expect([readMenu(), readSize('popup')]).toEqual(['devices', 4])
  expect(localStorage.getItem('popup')).toBe('{"corner":"left","size":4}')

  localStorage.setItem('menu', '{broken')
  expect([readMenu(), readSize('menu')]).toEqual(['users', 3])
  writeLocalStorageField('menu', 'size', 4)
  expect(localStorage.getItem('menu')).toBe('{"size":4}')
  // Three reads of the broken text warn: one in `readMenu`, one in `readSize`, and one when the
  // field write looks for other fields to keep.
  expect(warn).toHaveBeenCalledTimes(3)
})

it('stores the state of a component, follows changes of other pages, and ignores a removed entry', () => {
  const { result } = renderHook(() => useLocalStorageState('callPop', false, parseStoredBoolean))
  act(() => result.current[1](true))
  expect(localStorage.getItem('callPop')).toBe('true')

  const change = (text: string | null) => {
    if (text === null) localStorage.removeItem('callPop')
    else localStorage.setItem('callPop', text)
    act(() => void window.dispatchEvent(new StorageEvent('storage', { key: 'callPop' })))
    return result.current[0]
  }
  // After the removal, the hook falls back to its current value `true`, not to the initial
  // `false`.
  expect([change(null), change('false')]).toEqual([true, false])
})
