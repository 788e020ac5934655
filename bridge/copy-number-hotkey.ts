// The global shortcut that dials the phone number in the clipboard.
import { isFilledText, isOneOf, isText } from './checks'
import { notice, shellNotice } from './message'

/** An accelerator consists of at least one of these and one of `HOTKEY_KEYS`, joined by "+". */
export const HOTKEY_MODIFIERS = ['Shift', 'Ctrl', 'Alt', 'Meta']
export const HOTKEY_KEYS = [
  ...'0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ',
  ...['Up', 'Down', 'Left', 'Right', 'Enter', 'Escape', 'Space'],
]

export const pageNotices = {
  /** The response to the shell's message of the same name: the user's experiments as JSON. */
  'global-copy-number-hotkey': notice<[experiments: string]>('main', isText),
  'set-copy-number-hotkey': notice<[accelerator: string]>('main', isFilledText),
  'remove-copy-number-hotkey': notice<[accelerator: string]>('main', isFilledText),
}

export const shellNotices = {
  /** Requests the page message of the same name from the main window. */
  'global-copy-number-hotkey': shellNotice(),
  'global-copy-number-hotkey-result': shellNotice<[result: 'success' | 'error']>(isOneOf('success', 'error')),
}
