import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it } from 'vitest'
import { Toolbar } from './toolbar'

const renderToolbar = (names: string[]) => (
  <>
    <h3 id="title">From</h3>
    <Toolbar labelledBy="title">
      {names.map(name => (
        <button key={name} type="button">
          {name}
        </button>
      ))}
    </Toolbar>
    <button type="button">After</button>
  </>
)

it('is a single tab stop, and the arrow keys move between its buttons', async () => {
  const user = userEvent.setup()
  const { rerender } = render(renderToolbar(['Call', 'Text', 'Fax']))
  const press = async (keys: string) => {
    await user.keyboard(keys)
    return document.activeElement?.textContent
  }
  screen.getByRole('toolbar', { name: 'From' })
  expect(await press('{Tab}')).toBe('Call')
  expect(await press('{ArrowLeft}')).toBe('Call')
  expect(await press('{ArrowRight}')).toBe('Text')
  expect(await press('{End}')).toBe('Fax')
  expect(await press('{Tab}')).toBe('After')
  expect(await press('{Shift>}{Tab}{/Shift}')).toBe('Fax')

  await press('{Tab}')
  rerender(renderToolbar(['Call', 'Text', 'Block']))
  expect(await press('{Shift>}{Tab}{/Shift}')).toBe('Call')
  expect(await press('{End}')).toBe('Block')
})
