/*
 * Checks which keys count as characters, and when the focus counts as resting on the page.
 */
import { expect, it } from 'vitest'
import { isFocusOnPageBody, isKeypadCharacter, isPrintableCharacter } from './keypad-rules'

it('recognizes keypad characters and printable characters', () => {
  // "२" is a decimal digit in Unicode, so it counts for the keypad, whereas "김" is only printable.
  // A space is neither.
  const keys = ['0', '२', '+', '#', 'a', '김', ' ', 'Enter', 'F1']
  expect(keys.filter(isKeypadCharacter)).toEqual(['0', '२', '+', '#'])
  expect(keys.filter(isPrintableCharacter)).toEqual(['0', '२', '+', '#', 'a', '김'])
})

it('detects that no control has the focus', () => {
  // Both containers have the same `tabindex`, but only `main` surrounds the phone. The button is
  // inside it.
  document.body.innerHTML =
    '<main tabindex="-1"><div id="phone"><button>1</button></div></main><aside tabindex="-1"></aside>'
  const phone = document.getElementById('phone')
  const focusAnd = (selector: string) => {
    document.querySelector<HTMLElement>(selector)?.focus()
    return isFocusOnPageBody(phone)
  }
  expect(isFocusOnPageBody(phone)).toBe(true)
  expect(['main', 'aside', 'button'].map(focusAnd)).toEqual([true, false, false])
})
