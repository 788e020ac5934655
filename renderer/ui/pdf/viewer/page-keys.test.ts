/*
 * Checks which arrow keys turn the page, with `<main>` as the viewer's panel. Each row builds a
 * small document and sends a key event from its `<i>` or `#target`.
 */
import { afterEach, expect, it } from 'vitest'
import { shouldHandlePageKey } from './page-keys'

afterEach(() => document.body.replaceChildren())

it.each([
  [true, '<main><i></i></main>'],
  [true, '<div role="dialog"><main></main><i></i></div>'],
  [true, '<main></main>'],
  [false, '<main></main><i></i>'],
  [false, '<main><div role="slider"><i></i></div></main>'],
  [false, '<main><div role="menu"><i></i></div></main>'],
  [false, '<main><textarea id="target"></textarea></main>'],
  [false, '<main><i></i></main>', { ctrlKey: true }],
])(
  '%s: an arrow key pressed at the <i> of %s turns the page',
  (isHandled, html, modifiers?: KeyboardEventInit) => {
    document.body.innerHTML = html
    // The row without either element sends the event from the body, which stands for a page
    // without a focus.
    const target = document.querySelector('i, #target') ?? document.body
    const event = new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true, ...modifiers })
    // The event must be dispatched first, because that sets the `target` that the function reads.
    target.dispatchEvent(event)
    expect(shouldHandlePageKey(event, document.querySelector('main'))).toBe(isHandled)
  },
)
