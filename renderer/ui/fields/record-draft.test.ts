/*
 * Follows one draft through newer data, a save with typing in the meantime, and a return to the
 * stored text.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, it } from 'vitest'
import { useRecordDraft } from './record-draft'

it('keeps unsaved changes when newer data arrives and after a save', () => {
  const { result, rerender } = renderHook(useRecordDraft<{ name: string; color: string }>, {
    initialProps: { name: 'Desk', color: 'blue' },
  })
  // Each render replaces `result.current`, so it has to be read anew after every step.
  const draft = () => result.current
  act(() => draft().change({ name: 'Front desk' }))
  rerender({ name: 'Desk', color: 'green' })
  expect(draft().values).toEqual({ name: 'Front desk', color: 'green' })

  const sent = draft().changes
  expect(sent).toEqual({ name: 'Front desk' })
  act(() => draft().change({ name: 'Front desk 2' }))
  rerender({ name: 'Front desk', color: 'green' })
  // "Front desk" was sent, but the draft already contains "Front desk 2". The values differ, so
  // the newer text stays a change.
  act(() => draft().discardChanges(sent))
  expect(draft().changes).toEqual({ name: 'Front desk 2' })

  act(() => draft().change({ name: 'Front desk' }))
  expect(draft().hasChanges).toBe(false)
})
