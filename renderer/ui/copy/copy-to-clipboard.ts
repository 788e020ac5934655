import { getShellBridge } from '@/core/platform/platform'

/** Copies a text to the clipboard, in the desktop app and in the browser. Rejects if that is impossible. */
export async function copyToClipboard(text: string): Promise<void> {
  const shellClipboard = getShellBridge()?.clipboard
  if (shellClipboard) return shellClipboard.writeText(text)
  try {
    // `navigator.clipboard` is undefined on pages without HTTPS. The error is caught below, like a denied permission.
    await navigator.clipboard.writeText(text)
  } catch {
    copySelection(text)
  }
}

/** Copies with the deprecated `execCommand`, which needs no permission but can only copy selected text. */
function copySelection(text: string): void {
  const focused = document.activeElement
  const textArea = document.createElement('textarea')
  textArea.value = text
  textArea.readOnly = true
  textArea.style.cssText = 'position:fixed;top:0;left:0;opacity:0;pointer-events:none'
  // An open dialog traps the focus, so the text area must be inside the dialog to stay selected.
  const dialog = focused?.closest('[role="dialog"], [role="alertdialog"]')
  ;(dialog ?? document.body).append(textArea)
  try {
    textArea.focus({ preventScroll: true })
    textArea.select()
    if (!document.execCommand('copy')) throw new Error('The copy command returned false.')
  } finally {
    textArea.remove()
    if (focused instanceof HTMLElement && focused.isConnected) focused.focus({ preventScroll: true })
  }
}
