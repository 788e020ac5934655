// Which keys a page may claim from all programs.
import { HOTKEY_KEYS, HOTKEY_MODIFIERS } from '../bridge/copy-number-hotkey'

/** Select all, copy, paste, cut, undo and redo, and the ways through a text. */
const EDITING_KEYS = [...'ACVXYZ', 'Up', 'Down', 'Left', 'Right', 'Enter']

/** False for what isn't a modifier and a key, and for what types or edits wherever somebody writes. */
export function isFreeHotkey(accelerator: string): boolean {
  const modifiers = accelerator.split('+')
  const key = modifiers.pop() ?? ''
  if (!HOTKEY_KEYS.includes(key) || !modifiers.every(name => HOTKEY_MODIFIERS.includes(name))) return false
  // Shift alone types a capital or selects; with it, Ctrl or Meta edits as without.
  const others = new Set(modifiers.filter(name => name !== 'Shift'))
  if (others.size === 0) return false
  return others.size > 1 || others.has('Alt') || !EDITING_KEYS.includes(key)
}
