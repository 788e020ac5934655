import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { EmptyState } from './empty-state'
import { ErrorState } from './error-state'
import { LoadingState } from './loading-state'

it('gives a loading state an accessible name only if it has no title', () => {
  const { rerender } = render(<LoadingState />)
  const status = screen.getByRole('status')
  expect([status.textContent, status.getAttribute('aria-label')]).toEqual(['Loading', null])
  rerender(<LoadingState title="" />)
  expect([status.textContent, status.getAttribute('aria-label')]).toEqual(['', 'Loading'])
  rerender(<LoadingState title="" ariaLabel="Loading calls" layout="alert" />)
  expect(screen.getByRole('status', { name: 'Loading calls' })).toHaveProperty('ariaBusy', 'true')
})

it('shows a retry button, unless the caller passes another action', async () => {
  const onRetry = vi.fn()
  const { rerender } = render(<ErrorState onRetry={onRetry} />)
  expect(screen.getByRole('alert').textContent).toBe('ErrorTry again')
  await userEvent.click(screen.getByRole('button'))
  expect(onRetry).toHaveBeenCalledOnce()
  rerender(<ErrorState layout="alert" onRetry={onRetry} action={<a href="/help">Help</a>} />)
  expect(screen.getByRole('alert').textContent).toBe('ErrorHelp')
})

it('shows an empty state as a status', () => {
  render(<EmptyState title="No calls" description="Calls appear here." />)
  expect(screen.getByRole('status').textContent).toBe('No callsCalls appear here.')
})
