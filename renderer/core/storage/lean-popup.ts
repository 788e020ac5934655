// Stores whether the popup uses its lightweight version. The shell requests this from the main window.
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

/** Returns the popup settings for the shell, as JSON. */
export function buildPopupSettingsMessage(callPopEnabled: boolean): string {
  return JSON.stringify({ callPopEnabled, leanPopup: readLeanPopupEnabled() })
}
