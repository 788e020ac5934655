import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { CallSearchField } from './search-field'

it('searches once after a pause, keeps text that is typed in the meantime, and follows the URL', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const user = userEvent.setup({ advanceTimers: vi.advanceTimersByTime })
  const onSearch = vi.fn()
  const createField = (search: string) => <CallSearchField {...{ search, onSearch }} />
  const { rerender } = render(createField(''))
  const field = screen.getByRole<HTMLInputElement>('textbox')
  const pause = () => act(() => vi.advanceTimersByTime(500))

  await user.type(field, 'smi')
  await user.type(field, 'th')
  pause()
  expect(onSearch.mock.calls).toEqual([['smith']])

  // The URL is updated after the user has continued typing.
  await user.type(field, 's')
  rerender(createField('smith'))
  expect(field.value).toBe('smiths')

  // The user navigates back before the pause is over.
  rerender(createField('2025550147'))
  expect(field.value).toBe('(202) 555-0147')
  pause()
  expect(onSearch).toHaveBeenCalledTimes(1)
  vi.useRealTimers()
})
