/*
 * Removes cards by rerendering with fewer letters, one letter per card, and checks which element
 * has the focus afterwards.
 */
import { act, render, screen } from '@testing-library/react'
import { expect, it } from 'vitest'
import { moveFocusOnRemoval } from './neighbor-focus'

function manageFocus(list: HTMLDivElement) {
  // Serves as a ref whose returned function is the cleanup. It is defined outside the rendering so
  // that its identity is stable; otherwise each rerender would subscribe anew and forget the
  // focused element.
  return moveFocusOnRemoval(list, () => document.getElementById('fallback'))
}

/**
 * An empty string removes the whole `ul`, leaving no neighbor.
 */
function createCards(names: string) {
  return (
    <>
      <button type="button" id="fallback">
        Fallback
      </button>
      <div ref={manageFocus}>
        {names && (
          <ul>
            {[...names].map(name => (
              <li key={name}>
                <span>{name}</span>
                <button type="button" disabled={name === 'x'}>
                  {name}
                </button>
                <button type="button">End {name}</button>
              </li>
            ))}
          </ul>
        )}
      </div>
    </>
  )
}

it.each([
  ['the next card', 'abc', 'b', 'ac', 'c'],
  ['the previous card after the last one', 'abc', 'c', 'ab', 'b'],
  ['the first enabled control of a card that stays', 'abx', 'a', 'x', 'End x'],
  ['the fallback after the only card', 'a', 'a', '', 'Fallback'],
])('moves the focus to %s', async (_target, before, removed, after, focused) => {
  const { rerender } = render(createCards(before))
  act(() => screen.getByRole('button', { name: `End ${removed}` }).focus())
  // Awaiting lets the mutation observer run before the check.
  await act(async () => rerender(createCards(after)))
  expect(document.activeElement?.textContent).toBe(focused)
})

it('leaves the focus alone if the user has left the card before', async () => {
  const { rerender } = render(createCards('ab'))
  const button = screen.getByRole('button', { name: 'End a' })
  // The blur is handled in a microtask, which must run while the button is still in the document
  // to forget it.
  await act(async () => {
    button.focus()
    button.blur()
  })
  await act(async () => rerender(createCards('b')))
  expect(document.activeElement).toBe(document.body)
})
