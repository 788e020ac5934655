import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { Mail } from 'lucide-react'
import { expect, it, vi } from 'vitest'
import { TextButton, TextButtonVariant } from './text-button'

it('reports clicks, and when the pointer enters and leaves its text', async () => {
  const onLinkClick = vi.fn()
  const hoverChanged = vi.fn()
  render(
    <TextButton
      variant={TextButtonVariant.Info}
      leftIcon={Mail}
      textButtonProps={{ 'aria-describedby': 'why' }}
      {...{ onLinkClick, hoverChanged }}
    >
      Email support
    </TextButton>,
  )
  await userEvent.click(screen.getByText('Email support'))
  await userEvent.unhover(screen.getByText('Email support'))
  expect(onLinkClick).toHaveBeenCalledTimes(1)
  expect(hoverChanged.mock.calls).toEqual([[true], [false]])
  const button = screen.getByRole('button', { name: 'Email support' })
  expect(button.getAttribute('aria-describedby')).toBe('why')
})
