import { render, screen } from '@testing-library/react'
import { expect, it } from 'vitest'
import { ScrollContainer } from './scroll-container'

it('scrolls when scrollTop changes, and otherwise stays where the user has scrolled to', () => {
  const createContainer = (scrollTop?: number) => (
    <ScrollContainer data-testid="box" {...(scrollTop !== undefined && { scrollTop })}>
      Rows
    </ScrollContainer>
  )
  const { rerender } = render(createContainer(40))
  const box = screen.getByTestId('box')
  expect(box.scrollTop).toBe(40)
  box.scrollTop = 90
  rerender(createContainer(40))
  expect(box.scrollTop).toBe(90)
  rerender(createContainer(10))
  expect(box.scrollTop).toBe(10)
  rerender(createContainer(0))
  expect(box.scrollTop).toBe(10)
})
