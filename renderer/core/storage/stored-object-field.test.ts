/*
 * Checks that the hook uses its initial value when the stored object lacks the field, and merges a
 * change into that object.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, it } from 'vitest'
import { useStoredObjectField } from './stored-object-field'
import { parseStoredBoolean } from './stored-value-parsers'

it('stores a field and keeps the others', () => {
  localStorage.setItem('popupSettings', '{"windowDimensions":{"width":417}}')
  const field = {
    storageKey: 'popupSettings',
    keyInObject: 'textPrivacy',
    initialValue: true,
    parse: parseStoredBoolean,
  }
  const { result } = renderHook(() => useStoredObjectField(field))
  expect(result.current[0]).toBe(true)
  act(() => result.current[1](false))
  // A second mount shares no component state with the first, so its `false` must come from local
  // storage.
  expect(renderHook(() => useStoredObjectField(field)).result.current[0]).toBe(false)
  expect(JSON.parse(localStorage.getItem('popupSettings') ?? '')).toEqual({
    windowDimensions: { width: 417 },
    textPrivacy: false,
  })
})
