/*
 * Presses keys on small HTML fixtures and checks which presses the predicates assign to a control.
 * `press` returns the event after its dispatch. The event keeps its `target`, so the predicates
 * can still judge it, along with the DOM around that target.
 */
import { afterEach, describe, expect, it } from 'vitest'
import { isEditableTarget, isInOpenPopup, isPlainEscape } from './key-target'

afterEach(() => document.body.replaceChildren())

/** Renders the HTML and presses a key on its `i` element, or on the last element. */
function press(html: string, key = 'Escape'): KeyboardEvent {
  document.body.innerHTML = html
  // Fixtures without an `i` element press the key on the control itself. An `i` inside a control
  // checks that ancestors count.
  const target = document.querySelector('i') ?? document.body.lastElementChild ?? document.body
  // Without `cancelable`, `preventDefault` would have no effect in the last test.
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
  target.dispatchEvent(event)
  return event
}

// An empty `contenteditable` counts as editable because its value isn't "false". The nearest
// region decides, so an inner "false" overrides an outer "true".
it.each([
  ['<textarea></textarea>', true],
  ['<select></select>', true],
  ['<input>', true],
  ['<input type="email">', true],
  ['<input type="search">', true],
  ['<input type="checkbox">', false],
  ['<input type="range">', false],
  ['<input type="submit">', false],
  ['<button></button>', false],
  ['<div contenteditable><p><i></i></p></div>', true],
  ['<div contenteditable="true"><span contenteditable="false"><i></i></span></div>', false],
])('%s is editable: %s', (html, isEditable) => {
  expect(isEditableTarget(press(html))).toBe(isEditable)
})

it.each([
  ['<input aria-expanded="true">', true],
  ['<input aria-expanded="false">', false],
  ['<div role="combobox" aria-expanded="true"><i></i></div>', true],
  ['<button aria-haspopup="menu" aria-expanded="true"><i></i></button>', true],
  ['<button aria-expanded="true"></button>', false],
  ['<div role="listbox"><i></i></div>', true],
  ['<div role="menu"><i></i></div>', true],
])('%s is in an open popup: %s', (html, isPopup) => {
  expect(isInOpenPopup(press(html))).toBe(isPopup)
})

describe('a plain Escape', () => {
  // In the dialog and tooltip rows, the target is beside the layer, not in it. The result comes
  // from a search of the whole document for `data-state="open"`, so a closing dialog doesn't
  // count.
  it.each([
    ['the page', '<p><i></i></p>', true],
    ['a text field', '<input>', false],
    ['an open menu', '<div role="menu"><i></i></div>', false],
    ['a page with an open dialog', '<div role="alertdialog" data-state="open"></div><i></i>', false],
    ['a page with a closing dialog', '<div role="dialog" data-state="closed"></div><i></i>', true],
    [
      'a page with an open tooltip',
      '<div data-scope="tooltip" data-part="content" data-state="open"></div><i></i>',
      false,
    ],
  ])('on %s', (_place, html, isPlain) => {
    expect(isPlainEscape(press(html))).toBe(isPlain)
  })

  it('excludes other keys and events that were already handled', () => {
    expect(isPlainEscape(press('<i></i>', 'Enter'))).toBe(false)
    const event = press('<i></i>')
    event.preventDefault()
    expect(isPlainEscape(event)).toBe(false)
  })
})
