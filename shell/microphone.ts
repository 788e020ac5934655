import { systemPreferences } from 'electron'
import { log } from './log'

/** Whether the system lets the app have the microphone; asks the person where the system does. */
export async function requestMicrophonePermission(): Promise<boolean> {
  try {
    const access = readAccess()
    if (access === 'granted') {
      log('Previously granted microphone permission')
      return true
    }
    const isGranted = await ask(access)
    log(`Was microphone permission granted? ${isGranted}`)
    return isGranted
  } catch (error) {
    log(`Error requesting microphone access: ${error}`)
    return false
  }
}

/** Returns false while the user has not been asked yet. */
export function isMicrophoneRefused(): boolean {
  return ['denied', 'restricted'].includes(readAccess())
}

// Electron has each of these functions only on the systems that know what it does.

/** Linux keeps the microphone from no program. */
function readAccess() {
  return 'getMediaAccessStatus' in systemPreferences
    ? systemPreferences.getMediaAccessStatus('microphone')
    : 'granted'
}

/** On a Mac the app has to ask. Windows does so by itself, if nobody has answered yet. */
async function ask(access: string): Promise<boolean> {
  return 'askForMediaAccess' in systemPreferences
    ? systemPreferences.askForMediaAccess('microphone')
    : access === 'not-determined'
}
