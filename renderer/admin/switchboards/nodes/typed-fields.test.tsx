import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { hasUnsavedWorkAtom } from '@/core/session/unsaved-work'
import { NodeTextField } from './typed-fields'

it('counts typed text as unsaved work until the user leaves the field', async () => {
  const commit = vi.fn()
  render(<NodeTextField label="Timeout" value="4" onCommit={commit} />)
  const hasUnsavedWork = () => getDefaultStore().get(hasUnsavedWorkAtom)
  await userEvent.click(screen.getByRole('textbox', { name: 'Timeout' }))
  expect(hasUnsavedWork()).toBe(false)
  await userEvent.keyboard('2')
  expect([hasUnsavedWork(), commit.mock.calls]).toEqual([true, []])
  await userEvent.tab()
  expect([hasUnsavedWork(), commit.mock.calls]).toEqual([false, [['42']]])
})
