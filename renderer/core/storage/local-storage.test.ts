import { act, renderHook } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import {
  readLocalStorageField,
  readLocalStorageValue,
  useLocalStorageState,
  writeLocalStorageField,
  writeLocalStorageValue,
} from './local-storage'

it('reads and writes values and single fields, and falls back where an entry is missing or broken', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(readLocalStorageValue('menu', 'users')).toBe('users')
  expect(readLocalStorageField('popup', 'size', 3)).toBe(3)

  writeLocalStorageValue('menu', 'devices')
  writeLocalStorageField('popup', 'corner', 'left')
  writeLocalStorageField('popup', 'size', 4)
  expect(readLocalStorageValue('menu', 'users')).toBe('devices')
  expect(readLocalStorageValue('popup', null)).toEqual({ corner: 'left', size: 4 })
  expect(readLocalStorageField('popup', 'colour', 'red')).toBeUndefined()

  localStorage.setItem('menu', '{broken')
  expect([readLocalStorageValue('menu', 'users'), readLocalStorageField('menu', 'size', 3)]).toEqual([
    'users',
    3,
  ])
  writeLocalStorageField('menu', 'size', 4)
  expect(localStorage.getItem('menu')).toBe('{broken')
  expect([warn, error].map(spy => spy.mock.calls.length)).toEqual([1, 2])
})

it('keeps the state of a component, follows other pages and ignores a removal', () => {
  const { result } = renderHook(() => useLocalStorageState('callPop', false))
  act(() => result.current[1](true))
  expect(localStorage.getItem('callPop')).toBe('true')

  const change = (text: string | null) => {
    if (text === null) localStorage.removeItem('callPop')
    else localStorage.setItem('callPop', text)
    act(() => void window.dispatchEvent(new StorageEvent('storage', { key: 'callPop' })))
    return result.current[0]
  }
  expect([change(null), change('false')]).toEqual([true, false])
})
