// A hotkey that works in every program. The desktop shell expects modifiers and a key, joined with "+".
import { HOTKEY_KEYS, HOTKEY_MODIFIERS } from '../../../bridge/copied-number-hotkey'

export interface KeyCombination {
  modifiers: readonly string[]
  /** Empty until the user has selected one. */
  key: string
}

export const NO_HOTKEY: KeyCombination = { modifiers: [], key: '' }

/** The names on keyboards, where they differ from those of the shell. */
const KEY_LABELS: Record<string, string> = { Ctrl: 'Control', Alt: 'Alt/Option', Meta: 'Cmd/Win/Meta' }

export function formatKeyboardKey(key: string): string {
  return KEY_LABELS[key] ?? key
}

export function parseHotkey(text = ''): KeyCombination | undefined {
  const modifiers = text.split('+').map(part => part.trim())
  const key = modifiers.pop() ?? ''
  const isKnown = HOTKEY_KEYS.includes(key) && modifiers.every(name => HOTKEY_MODIFIERS.includes(name))
  return isKnown && modifiers.length > 0 ? { modifiers, key } : undefined
}

/** Returns the hotkey in the format of the shell, or undefined while the key or all modifiers are missing. */
export function serializeHotkey({ modifiers, key }: KeyCombination): string | undefined {
  const sortedModifiers = HOTKEY_MODIFIERS.filter(name => modifiers.includes(name))
  return sortedModifiers.length > 0 && key ? [...sortedModifiers, key].join('+') : undefined
}
