// Whether calls pop up in the small window that loads nothing else. The shell asks the main window for it.
const KEY = 'leanPopupEnabled'

function readLeanPopupEnabled(): boolean {
  try {
    return localStorage.getItem(KEY) === 'true'
  } catch {
    return false
  }
}

export function clearLeanPopupEnabled(): void {
  try {
    localStorage.removeItem(KEY)
  } catch {
    // Without storage there is nothing to clear.
  }
}

/** The answer to the shell: the text of a JSON object. */
export function buildPopupSettingsMessage(callPopEnabled: boolean): string {
  return JSON.stringify({ callPopEnabled, leanPopup: readLeanPopupEnabled() })
}
