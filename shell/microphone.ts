import { systemPreferences } from 'electron'
import { logToMainPage } from './log'

/** Returns whether the app may use the microphone. Asks the user if the operating system requires it. */
export async function requestMicrophonePermission(): Promise<boolean> {
  try {
    const access = readAccess()
    if (access === 'granted') {
      logToMainPage('Previously granted microphone permission')
      return true
    }
    const isGranted = await askUser(access)
    logToMainPage(`Was microphone permission granted? ${isGranted}`)
    return isGranted
  } catch (error) {
    logToMainPage(`Error requesting microphone access: ${error}`)
    return false
  }
}

/** Returns false while the user has not been asked yet. */
export function isMicrophoneDenied(): boolean {
  return ['denied', 'restricted'].includes(readAccess())
}

// Each function of `systemPreferences` exists only on the systems that support it.

/**
 * Returns the permission that the system has stored for the microphone. Linux has none, so it always counts as granted.
 */
function readAccess() {
  return 'getMediaAccessStatus' in systemPreferences
    ? systemPreferences.getMediaAccessStatus('microphone')
    : 'granted'
}

/** On macOS the app must ask the user. Windows asks by itself when the microphone is first used. */
async function askUser(access: string): Promise<boolean> {
  return 'askForMediaAccess' in systemPreferences
    ? systemPreferences.askForMediaAccess('microphone')
    : access === 'not-determined'
}
