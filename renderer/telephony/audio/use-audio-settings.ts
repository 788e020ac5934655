import { useAtomValue } from 'jotai'
import {
  audioDevicePreferencesAtom,
  audioDevicesAtom,
  chooseAudioInput,
  chooseAudioOutput,
  microphonePermissionAtom,
} from './audio-devices'

interface AudioDeviceSettings {
  devices: MediaDeviceInfo[]
  /** The id of the chosen device, and how to choose another. */
  preference: [deviceId: string, choose: (deviceId: string) => void]
}

interface AudioSettings {
  /** Whether the page may use the microphone, in the platform's own words. */
  permission: string
  input: AudioDeviceSettings
  output: AudioDeviceSettings
}

export function useAudioSettings(): AudioSettings {
  const permission = useAtomValue(microphonePermissionAtom)
  const { inputs, outputs } = useAtomValue(audioDevicesAtom)
  const { inputDeviceId, outputDeviceId } = useAtomValue(audioDevicePreferencesAtom)
  return {
    permission,
    input: { devices: inputs, preference: [inputDeviceId, chooseAudioInput] },
    output: { devices: outputs, preference: [outputDeviceId, chooseAudioOutput] },
  }
}
