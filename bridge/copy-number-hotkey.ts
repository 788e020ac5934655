// The keys that dial the number which was copied in any other program.
import { isFilledText, isOneOf, isText } from './checks'
import { notice, shellNotice } from './message'

/** An accelerator is at least one of these, then one of the keys, joined by "+". */
export const HOTKEY_MODIFIERS = ['Shift', 'Ctrl', 'Alt', 'Meta']
export const HOTKEY_KEYS = [
  ...'0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ',
  ...['Up', 'Down', 'Left', 'Right', 'Enter', 'Escape', 'Space'],
]

export const pageNotices = {
  /** The experiments of the user as JSON text, the answer to the shell's notice of the same name. */
  'global-copy-number-hotkey': notice<[experiments: string]>('main', isText),
  'set-copy-number-hotkey': notice<[accelerator: string]>('main', isFilledText),
  'remove-copy-number-hotkey': notice<[accelerator: string]>('main', isFilledText),
}

export const shellNotices = {
  /** Asks the main window for its notice of the same name. */
  'global-copy-number-hotkey': shellNotice(),
  'global-copy-number-hotkey-result': shellNotice<[result: 'success' | 'error']>(isOneOf('success', 'error')),
}
