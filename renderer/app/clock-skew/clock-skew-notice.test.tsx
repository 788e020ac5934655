/*
 * Renders the notice without a handler and then with one, and checks that the button appears and
 * calls the handler once.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { ClockSkewNotice } from './clock-skew-notice'

it('has a "Dismiss" button only if it gets a handler for it', async () => {
  const onDismiss = vi.fn()
  const { rerender } = render(<ClockSkewNotice />)
  // The text is checked through the status role, which also proves that the message is in the live
  // region.
  expect(screen.getByRole('status').textContent).toMatch(/^Your device's clock is off/)
  expect(screen.queryByRole('button')).toBeNull()
  rerender(<ClockSkewNotice onDismiss={onDismiss} />)
  await userEvent.click(screen.getByRole('button', { name: 'Dismiss' }))
  expect(onDismiss).toHaveBeenCalledOnce()
})
