import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { Bell } from 'lucide-react'
import { expect, it, vi } from 'vitest'
import { VantriButton } from './vantri-button'

it.each([{ disabled: true }, { isLoading: true }])('can be focused but not pressed with %j', async state => {
  const onClick = vi.fn()
  const onSubmit = vi.fn()
  const onCardClick = vi.fn()
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: a mock of a clickable card
    <div onClick={onCardClick}>
      <form onSubmit={onSubmit}>
        <VantriButton type="submit" {...state} onClick={onClick}>
          Send
        </VantriButton>
      </form>
    </div>,
  )
  await userEvent.tab()
  const button = screen.getByRole('button', { name: 'Send' })
  expect(document.activeElement).toBe(button)
  expect(button.getAttribute('aria-disabled')).toBe('true')
  expect(button.getAttribute('aria-busy')).toBe(state.isLoading ? 'true' : null)

  await userEvent.keyboard('{Enter}')
  await userEvent.click(button)
  for (const handler of [onClick, onSubmit, onCardClick]) expect(handler).not.toHaveBeenCalled()
})

it('shows a node instead of the icon on the same side, and reports when it is hovered', async () => {
  const onHoverStateChange = vi.fn()
  render(
    <VantriButton leftIcon={Bell} leftNode="3" rightIcon={Bell} onHoverStateChange={onHoverStateChange}>
      News
    </VantriButton>,
  )
  const button = screen.getByRole('button', { name: /3\s*News/ })
  expect(button.querySelectorAll('svg')).toHaveLength(1)
  await userEvent.hover(button)
  await userEvent.unhover(button)
  expect(onHoverStateChange.mock.calls).toEqual([[true], [false]])
})
