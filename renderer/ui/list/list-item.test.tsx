/*
 * Renders one row as a button, then rerenders it as the selected row, checking its name,
 * description and click handler on the same element.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { ListItem } from './list-item'

it('is a button named by its title and described by its other texts, starting with "Unread"', async () => {
  const onClick = vi.fn()
  const row = { title: 'Sita Rai', subTitle: 'Extension 12', date: 'May 9', onClick }
  const { rerender } = render(<ListItem {...row} shouldShowUnreadDot />)
  const button = screen.getByRole('button', { name: 'Sita Rai' })
  // Follows the ids in attribute order, so the expected arrays also fix the order in which the
  // texts are announced.
  const getDescriptions = () =>
    button
      .getAttribute('aria-describedby')
      ?.split(' ')
      .map(id => document.getElementById(id)?.textContent)
  expect(getDescriptions()).toEqual(['Unread', 'Extension 12', 'May 9'])
  await userEvent.click(button)
  expect(onClick).toHaveBeenCalledOnce()
  rerender(<ListItem {...row} activated />)
  expect(getDescriptions()).toEqual(['Extension 12', 'May 9'])
  expect(button.getAttribute('aria-current')).toBe('true')
})
