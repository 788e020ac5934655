import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { ImageIconButton } from './image-icon-button'

it('shows the image of its state, or the default image if the state has none', async () => {
  const onClick = vi.fn()
  const pictures = { icon: 'rest.svg', hoverIcon: 'hover.svg', disabledIcon: 'off.svg' }
  const { rerender } = render(<ImageIconButton title="Call" {...pictures} onClick={onClick} />)
  const button = screen.getByRole('button', { name: 'Call' })
  const shown = () => button.querySelector('img')?.getAttribute('src')
  const seen = [shown()]
  fireEvent.pointerEnter(button)
  seen.push(shown())
  fireEvent.pointerDown(button)
  seen.push(shown())
  fireEvent.pointerLeave(button)
  rerender(<ImageIconButton title="Call" {...pictures} onClick={onClick} disabled />)
  seen.push(shown())
  expect(seen).toEqual(['rest.svg', 'hover.svg', 'rest.svg', 'off.svg'])
  await userEvent.click(button)
  expect(onClick).not.toHaveBeenCalled()
})
