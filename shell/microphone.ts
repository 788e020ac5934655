import { systemPreferences } from 'electron'
import { log } from './log'

/** Whether the system lets the app have the microphone; asks the person where the system does. */
export async function requestMicrophonePermission(): Promise<boolean> {
  try {
    if (systemPreferences.getMediaAccessStatus('microphone') === 'granted') {
      log('Previously granted microphone permission')
      return true
    }
    const isGranted = await systemPreferences.askForMediaAccess('microphone')
    log(`Was microphone permission granted? ${isGranted}`)
    return isGranted
  } catch (error) {
    log(`Error requesting microphone access: ${error}`)
    return false
  }
}
