import { useAtomValue } from 'jotai'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import {
  type AudioDevice,
  audioDevicePreferencesAtom,
  availableAudioDevicesAtom,
  DEFAULT_AUDIO_DEVICE_ID,
  microphonePermissionAtom,
  selectAudioInput,
  selectAudioOutput,
} from './audio-devices'

interface AudioDeviceSettings {
  devices: AudioDevice[]
  /** The id of the selected device, and the function that selects another. */
  preference: [deviceId: string, select: (deviceId: string) => void]
}

interface AudioSettings {
  /** The permission state of the microphone, as the browser reports it. */
  permission: string
  input: AudioDeviceSettings
  output: AudioDeviceSettings
}

export function useAudioSettings(): AudioSettings {
  const permission = useAtomValue(microphonePermissionAtom)
  const { inputs, outputs } = useAtomValue(availableAudioDevicesAtom)
  const { inputDeviceId, outputDeviceId } = useAtomValue(audioDevicePreferencesAtom)
  return {
    permission,
    input: { devices: useLabeledDevices(inputs), preference: [inputDeviceId, selectAudioInput] },
    output: { devices: useLabeledDevices(outputs), preference: [outputDeviceId, selectAudioOutput] },
  }
}

/** Adds the label that the default device lacks in browsers which don't list it. */
function useLabeledDevices(devices: AudioDevice[]): AudioDevice[] {
  const { t } = useTranslation()
  return useMemo(
    () =>
      devices.map(device =>
        device.deviceId === DEFAULT_AUDIO_DEVICE_ID && !device.label
          ? { ...device, label: t('statusPanel.deviceDefault') }
          : device,
      ),
    [devices, t],
  )
}
