import { getBridge } from '@/core/platform/platform'

/** Puts a text on the clipboard wherever the page runs; fails when no way works. */
export async function copyToClipboard(text: string): Promise<void> {
  const shellClipboard = getBridge()?.clipboard
  if (shellClipboard) return shellClipboard.writeText(text)
  try {
    // Absent where the page is not served securely: that fails like a refusal.
    await navigator.clipboard.writeText(text)
  } catch {
    copySelection(text)
  }
}

/** The old way, which needs no permission: the document copies what is selected. */
function copySelection(text: string): void {
  const focused = document.activeElement
  const area = document.createElement('textarea')
  area.value = text
  area.readOnly = true
  area.style.cssText = 'position:fixed;top:0;left:0;opacity:0;pointer-events:none'
  // An open dialog takes back the focus that leaves it, and with it the selection.
  const dialog = focused?.closest('[role="dialog"], [role="alertdialog"]')
  ;(dialog ?? document.body).append(area)
  try {
    area.focus({ preventScroll: true })
    area.select()
    if (!document.execCommand('copy')) throw new Error('The copy command returned false.')
  } finally {
    area.remove()
    if (focused instanceof HTMLElement && focused.isConnected) focused.focus({ preventScroll: true })
  }
}
