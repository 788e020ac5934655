// A click on the popup gives it the keyboard. Users who then go on typing in the program behind it would press "Hold" or
// "End" with the Tab and Enter keys of a form.
import { isInOpenPopup } from '@/core/keyboard/key-target'
import { hasModifierKey, isPrintableCharacter } from '../dialpad/keypad-rules'

/** After this time without a typed character, the next key is meant for the popup. */
const TYPING_PAUSE_MS = 2_000
const BUTTON_KEYS = ['Tab', 'Enter', ' ']

/**
 * Keeps the keyboard from the buttons while the user is typing text: the popup has no text field. Returns a function that
 * stops this.
 */
export function ignoreTypingForOtherProgram(): () => void {
  let lastTypedAt = Number.NEGATIVE_INFINITY
  const handleKeyDown = (event: KeyboardEvent) => {
    // Letters select an item of a menu.
    if (isInOpenPopup(event)) return
    if (isPrintableCharacter(event.key) && !hasModifierKey(event)) lastTypedAt = performance.now()
    const isTyping = performance.now() - lastTypedAt < TYPING_PAUSE_MS
    if (isTyping && BUTTON_KEYS.includes(event.key)) event.preventDefault()
  }
  window.addEventListener('keydown', handleKeyDown, { capture: true })
  return () => window.removeEventListener('keydown', handleKeyDown, { capture: true })
}
