// Decides which global shortcuts a page may register.
import { HOTKEY_KEYS, HOTKEY_MODIFIERS } from '../bridge/copied-number-hotkey'

/** The keys that select all, copy, paste, cut, undo, redo or move the cursor. */
const EDITING_KEYS = [...'ACVXYZ', 'Up', 'Down', 'Left', 'Right', 'Enter']

/** Returns false for an invalid accelerator, and for one that types or edits text in other programs. */
export function isHotkeyAllowed(accelerator: string): boolean {
  const modifiers = accelerator.split('+')
  const key = modifiers.pop() ?? ''
  if (!HOTKEY_KEYS.includes(key) || !modifiers.every(name => HOTKEY_MODIFIERS.includes(name))) return false
  // Shift alone types a capital letter or selects text. Together with Ctrl or Meta, it makes no difference for the
  // editing keys.
  const others = new Set(modifiers.filter(name => name !== 'Shift'))
  if (others.size === 0) return false
  return others.size > 1 || others.has('Alt') || !EDITING_KEYS.includes(key)
}
