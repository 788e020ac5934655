// The keys that work in every program, as the shell takes them: modifiers and a key, joined with "+".
import { HOTKEY_KEYS, HOTKEY_MODIFIERS } from '../../../bridge/copy-number-hotkey'

export interface Hotkey {
  modifiers: readonly string[]
  /** Empty until one is chosen. */
  key: string
}

export const NO_HOTKEY: Hotkey = { modifiers: [], key: '' }

/** How keyboards name those that differ from the shell's names. */
const SHOWN_NAMES: Record<string, string> = { Ctrl: 'Control', Alt: 'Alt/Option', Meta: 'Cmd/Win/Meta' }

export function nameKey(key: string): string {
  return SHOWN_NAMES[key] ?? key
}

export function parseHotkey(text = ''): Hotkey | undefined {
  const modifiers = text.split('+').map(part => part.trim())
  const key = modifiers.pop() ?? ''
  const isKnown = HOTKEY_KEYS.includes(key) && modifiers.every(name => HOTKEY_MODIFIERS.includes(name))
  return isKnown && modifiers.length > 0 ? { modifiers, key } : undefined
}

/** Always in the same order; nothing while a modifier or the key is missing. */
export function formatHotkey({ modifiers, key }: Hotkey): string | undefined {
  const chosen = HOTKEY_MODIFIERS.filter(name => modifiers.includes(name))
  return chosen.length > 0 && key ? [...chosen, key].join('+') : undefined
}
