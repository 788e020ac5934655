/*
 * Drives stored atoms through separate jotai stores and compares their values with the text in
 * local storage. Changes of other pages are simulated by writing the entry directly, with or
 * without the storage event that would announce them. An atom reads its entry when it is created,
 * so tests that need an existing entry write it before they call `createStoredAtom`.
 */
import { act, renderHook } from '@testing-library/react'
import { createStore, Provider, useAtomValue } from 'jotai'
import { RESET } from 'jotai/utils'
import { expect, it, vi } from 'vitest'
import { useAtomSlice } from './atom-slice'
import { createStoredAtom } from './stored-atom'
import {
  createStoredObjectParser,
  createStoredRecordParser,
  parseStoredNumber,
  parseStoredString,
} from './stored-value-parsers'

const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null')

/**
 * Browsers send the storage event only to the other pages, so a write from this page has to
 * dispatch it by hand.
 */
function writeInOtherPage(key: string, value: unknown) {
  localStorage.setItem(key, JSON.stringify(value))
  window.dispatchEvent(new StorageEvent('storage', { key, storageArea: localStorage }))
}

it('reads its stored entry, stores each change, and removes the entry after a reset', () => {
  localStorage.setItem('drafts', '{"7":"Hello"}')
  const drafts = createStoredAtom('drafts', {}, createStoredRecordParser(parseStoredString))
  const store = createStore()
  expect(store.get(drafts)).toEqual({ 7: 'Hello' })

  store.set(drafts, current => ({ ...current, 8: 'Bye' }))
  expect(stored('drafts')).toEqual({ 7: 'Hello', 8: 'Bye' })

  store.set(drafts, RESET)
  expect([store.get(drafts), localStorage.getItem('drafts')]).toEqual([{}, null])
})

it('follows changes of other pages, and does not undo them', () => {
  const drafts = createStoredAtom('drafts', {}, createStoredRecordParser(parseStoredString))
  const store = createStore()
  // Rendering the hook mounts the atom, and only a mounted atom listens to storage events.
  const { result } = renderHook(() => useAtomValue(drafts, { store }))
  act(() => writeInOtherPage('drafts', { 1: 'theirs' }))
  expect(result.current).toEqual({ 1: 'theirs' })

  // Another page has changed the entry, but the storage event has not arrived yet.
  localStorage.setItem('drafts', '{"1":"theirs","2":"theirs too"}')
  // The updater receives the current entry rather than the value rendered last, which is why key 2
  // survives next to key 3.
  act(() => store.set(drafts, current => ({ ...current, 3: 'mine' })))
  expect(stored('drafts')).toEqual({ 1: 'theirs', 2: 'theirs too', 3: 'mine' })
})

it('keeps its own value while other pages change theirs, if the atom is not shared', () => {
  localStorage.setItem('filter', '"unread"')
  const createFilter = () => createStoredAtom('filter', 'all', parseStoredString, { isShared: false })
  const filter = createFilter()
  const store = createStore()
  // This write comes before the atom is mounted. The atom still returns `unread`, because it
  // cached that value when it was created.
  act(() => writeInOtherPage('filter', 'sent'))
  const { result } = renderHook(() => useAtomValue(filter, { store }))
  act(() => writeInOtherPage('filter', 'received'))
  expect(result.current).toBe('unread')

  act(() => store.set(filter, current => `${current} today`))
  expect([result.current, createStore().get(createFilter())]).toEqual(['unread today', 'unread today'])
})

it('uses the initial value if the entry is invalid, and keeps changes in memory if storage is full', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  localStorage.setItem('volume', '{broken')
  const volume = createStoredAtom('volume', 5, parseStoredNumber)
  const store = createStore()
  expect(store.get(volume)).toBe(5)

  const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  store.set(volume, 6)
  // The failed write of 6 leaves the cached text at `{broken` and changes only the cached value.
  // The entry still has that text, so the updater gets 6 and returns 7.
  store.set(volume, current => current + 1)
  expect(store.get(volume)).toBe(7)
  setItem.mockRestore()
})

it('renders a component only when the part that it reads changes', () => {
  const initial = { sound: { on: true }, popup: { position: 'topRight' } }
  const settings = createStoredAtom('settings', initial, createStoredObjectParser<typeof initial>({}))
  const store = createStore()
  let renderCount = 0
  const { result } = renderHook(
    () => {
      renderCount++
      return useAtomSlice(settings, value => value.popup.position)
    },
    { wrapper: ({ children }) => <Provider store={store}>{children}</Provider> },
  )
  // The settings object is new, but the selected string is still `topRight`, so the component
  // doesn't render again.
  act(() => store.set(settings, value => ({ ...value, sound: { on: false } })))
  expect(renderCount).toBe(1)
  act(() => store.set(settings, value => ({ ...value, popup: { position: 'topLeft' } })))
  expect([renderCount, result.current]).toEqual([2, 'topLeft'])
})
