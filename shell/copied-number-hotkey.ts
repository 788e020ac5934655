// The global shortcut that enters the phone number from the clipboard into the phone of the main window.
import { clipboard } from 'electron'
import { isHotkeyAllowed } from './allowed-hotkeys'
import { parseCopiedPhoneNumber } from './copied-number'
import { sendLinkToPage } from './link-delivery'
import { focusMainWindow, sendToMainWindow } from './main-window'
import { registerShortcut, unregisterShortcut } from './shortcuts'

/**
 * Applies the stored setting, which is JSON. The page sends it each time it loads, so only a failure is reported back.
 */
export function applyHotkeySetting(experiments: string): void {
  try {
    const { globalPhoneCapture } = JSON.parse(experiments)
    const { enabled = false, keyCombo } = Object(globalPhoneCapture)
    if (!keyCombo) return
    if (!enabled) unregisterShortcut(keyCombo)
    else if (!registerHotkey(keyCombo)) sendToMainWindow('global-copy-number-hotkey-result', 'error')
  } catch (error) {
    console.error('Failed to apply the copy-number hotkey:', error)
    sendToMainWindow('global-copy-number-hotkey-result', 'error')
  }
}

export function setHotkey(accelerator: string): void {
  sendToMainWindow('global-copy-number-hotkey-result', registerHotkey(accelerator) ? 'success' : 'error')
}

export function unregisterHotkey(accelerator: string): void {
  try {
    unregisterShortcut(accelerator)
  } catch (error) {
    console.error('Failed to remove the copy-number hotkey:', error)
    sendToMainWindow('global-copy-number-hotkey-result', 'error')
  }
}

function registerHotkey(accelerator: string): boolean {
  return isHotkeyAllowed(accelerator) && registerShortcut(accelerator, dialCopiedNumber)
}

async function dialCopiedNumber(): Promise<void> {
  try {
    const number = parseCopiedPhoneNumber(await clipboard.readText())
    if (!number) {
      console.log('No phone number found in the selected text.')
      return
    }
    sendLinkToPage(`tel:${number}`, 0)
    focusMainWindow()
  } catch (error) {
    console.error('Failed to read clipboard text', error)
  }
}
