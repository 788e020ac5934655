import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { ComponentProps } from 'react'
import { expect, it, vi } from 'vitest'
import { useCallButtonGuard } from './call-button-guard'

function GuardedButton(attributes: ComponentProps<'button'>) {
  return (
    <div ref={useCallButtonGuard()}>
      <button type="button" {...attributes} />
    </div>
  )
}

function show(attributes: ComponentProps<'button'> = {}) {
  const onClick = vi.fn()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  render(
    <>
      <GuardedButton onClick={onClick} {...attributes} />
      <textarea />
    </>,
  )
  // The button accepts clicks now.
  vi.runAllTimers()
  vi.useRealTimers()
  return { onClick, user: userEvent.setup(), button: screen.getByRole('button') }
}

it('presses a button with Space and Enter if it was focused by keyboard, but not after a click', async () => {
  const { onClick, user, button } = show()
  await user.click(button)
  await user.keyboard('Maria Lopez{Enter}')
  expect(onClick).toHaveBeenCalledOnce()
  await user.tab()
  await user.click(button)
  await user.keyboard(' {Enter}')
  expect(onClick).toHaveBeenCalledTimes(4)
})

it.each<[string, ComponentProps<'button'>, string[]]>([
  ['a button that opens a panel', { 'aria-expanded': false }, ['BUTTON', 'BUTTON']],
  [
    'a button that opens a dialog, except while typing',
    { 'aria-haspopup': 'dialog' },
    ['BUTTON', 'TEXTAREA'],
  ],
  ['no other button', {}, ['BODY', 'TEXTAREA']],
])('focuses on click %s', async (_which, attributes, expected) => {
  const { user, button } = show(attributes)
  await user.click(button)
  const focused = [document.activeElement?.tagName]
  await user.click(screen.getByRole('textbox'))
  await user.click(button)
  expect([...focused, document.activeElement?.tagName]).toEqual(expected)
})
