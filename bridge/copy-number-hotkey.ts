// The global shortcut that dials the phone number in the clipboard.
import { isNonEmptyString, isOneOf, isString } from './checks'
import { definePageMessage, defineShellMessage } from './message'

/** An accelerator consists of at least one of these and one of `HOTKEY_KEYS`, joined by "+". */
export const HOTKEY_MODIFIERS = ['Shift', 'Ctrl', 'Alt', 'Meta']
export const HOTKEY_KEYS = [
  ...'0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ',
  ...['Up', 'Down', 'Left', 'Right', 'Enter', 'Escape', 'Space'],
]

export const pageMessages = {
  /** The user's experiments as JSON. Sent when the shell requests them with its message of the same name. */
  'global-copy-number-hotkey': definePageMessage<[experiments: string]>('main', isString),
  'set-copy-number-hotkey': definePageMessage<[accelerator: string]>('main', isNonEmptyString),
  'remove-copy-number-hotkey': definePageMessage<[accelerator: string]>('main', isNonEmptyString),
}

export const shellMessages = {
  /** Makes the main window send the message of the same name to the shell. */
  'global-copy-number-hotkey': defineShellMessage(),
  'global-copy-number-hotkey-result': defineShellMessage<[result: 'success' | 'error']>(
    isOneOf('success', 'error'),
  ),
}
