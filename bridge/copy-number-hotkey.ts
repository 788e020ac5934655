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
  /** The response to the shell's message of the same name: the user's experiments as JSON. */
  'global-copy-number-hotkey': definePageMessage<[experiments: string]>('main', isString),
  'set-copy-number-hotkey': definePageMessage<[accelerator: string]>('main', isNonEmptyString),
  'remove-copy-number-hotkey': definePageMessage<[accelerator: string]>('main', isNonEmptyString),
}

export const shellMessages = {
  /** Requests the page message of the same name from the main window. */
  'global-copy-number-hotkey': defineShellMessage(),
  'global-copy-number-hotkey-result': defineShellMessage<[result: 'success' | 'error']>(
    isOneOf('success', 'error'),
  ),
}
