import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { ImageIconButton } from './image-icon-button'

it('shows the image of its state, or the default image if the state has none', async () => {
  const onClick = vi.fn()
  const images = { icon: 'rest.svg', hoverIcon: 'hover.svg', disabledIcon: 'off.svg' }
  const { rerender } = render(<ImageIconButton title="Call" {...images} onClick={onClick} />)
  const button = screen.getByRole('button', { name: 'Call' })
  const getImage = () => button.querySelector('img')?.getAttribute('src')
  const shownImages = [getImage()]
  fireEvent.pointerEnter(button)
  shownImages.push(getImage())
  fireEvent.pointerDown(button)
  shownImages.push(getImage())
  fireEvent.pointerLeave(button)
  rerender(<ImageIconButton title="Call" {...images} onClick={onClick} disabled />)
  shownImages.push(getImage())
  expect(shownImages).toEqual(['rest.svg', 'hover.svg', 'rest.svg', 'off.svg'])
  await userEvent.click(button)
  expect(onClick).not.toHaveBeenCalled()
})
