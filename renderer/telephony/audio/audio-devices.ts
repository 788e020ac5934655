// The available microphones and speakers, the user's selection, and the microphone permission. Devices and permission
// are only watched while a component uses them.
import { atom, getDefaultStore } from 'jotai'
import { Logger } from '@/core/logging/logger'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import { createStoredObjectParser, parseStoredString } from '@/core/storage/stored-value-parsers'

export type AudioDevice = Pick<MediaDeviceInfo, 'deviceId' | 'groupId' | 'label'>

interface AudioDevices {
  inputs: AudioDevice[]
  outputs: AudioDevice[]
}

const logger = new Logger('AudioSettings')
const store = getDefaultStore()

/** The id of the system's default device. */
export const DEFAULT_AUDIO_DEVICE_ID = 'default'
/** The id under which Chromium repeats the device that Windows uses for calls. */
const COMMUNICATIONS_DEVICE_ID = 'communications'

export const audioDevicePreferencesAtom = createStoredAtom(
  StorageKey.AudioDevicePreferences,
  { inputDeviceId: DEFAULT_AUDIO_DEVICE_ID, outputDeviceId: DEFAULT_AUDIO_DEVICE_ID },
  createStoredObjectParser({ inputDeviceId: parseStoredString, outputDeviceId: parseStoredString }),
)

export function selectAudioInput(inputDeviceId: string): void {
  store.set(audioDevicePreferencesAtom, preferences => ({ ...preferences, inputDeviceId }))
}

export function selectAudioOutput(outputDeviceId: string): void {
  store.set(audioDevicePreferencesAtom, preferences => ({ ...preferences, outputDeviceId }))
}

/** The available devices. The user's selection is in `audioDevicePreferencesAtom`. */
export const availableAudioDevicesAtom = atom<AudioDevices>({ inputs: [], outputs: [] })
availableAudioDevicesAtom.onMount = setDevices => {
  const controller = new AbortController()
  const { signal } = controller
  const updateDevices = async () => {
    const devices = await listDevices()
    if (!devices || signal.aborted) return
    setDevices(devices)
    replaceMissingDevices(devices)
  }
  navigator.mediaDevices?.addEventListener('devicechange', updateDevices, { signal })
  // Without the permission, the browser hides the names and ids of the devices.
  const unsubscribe = store.sub(microphonePermissionAtom, () => {
    if (store.get(microphonePermissionAtom) === 'granted') void updateDevices()
  })
  void updateDevices()
  return () => {
    controller.abort()
    unsubscribe()
  }
}

/** The permission state of the browser: `granted`, `denied`, `prompt` or another. */
export const microphonePermissionAtom = atom('prompt')
microphonePermissionAtom.onMount = setPermission => {
  const abortController = new AbortController()
  const { signal } = abortController
  let latest = ''
  const queryPermission = async () => {
    const status = await navigator.permissions.query({ name: 'microphone' })
    if (!signal.aborted && status.state !== latest) {
      latest = status.state
      logger.debug(`Permission ${latest}`)
      setPermission(latest)
    }
    return status
  }
  const watchPermission = async () => {
    const status = await queryPermission()
    status.addEventListener('change', () => void queryPermission(), { signal })
    // The desktop app doesn't report changes. The user makes them in the system settings and then returns to the app.
    window.addEventListener('focus', () => void queryPermission(), { signal })
  }
  // Some browsers don't support this query.
  watchPermission().catch(() => setPermission('prompt'))
  return () => abortController.abort()
}

async function listDevices(): Promise<AudioDevices | undefined> {
  try {
    const devices = await navigator.mediaDevices.enumerateDevices()
    if (devices.length === 0) return undefined
    return {
      inputs: putDefaultFirst(devices.filter(device => device.kind === 'audioinput')),
      outputs: putDefaultFirst(devices.filter(device => device.kind === 'audiooutput')),
    }
  } catch (error) {
    logger.error('Cannot list the audio devices', error)
    return undefined
  }
}

/**
 * Puts the system's default device first. Chromium lists this device twice, as default and under its own name, and only
 * the default is kept. Other browsers don't list the default, so it is added without a label. A headset that is plugged
 * in later is then used automatically.
 */
function putDefaultFirst(devices: AudioDevice[]): AudioDevice[] {
  const [first] = devices
  if (first?.deviceId === DEFAULT_AUDIO_DEVICE_ID) {
    const group = devices.filter(device => device !== first && device.groupId === first.groupId)
    // Other devices of the same sound card stay in the list, such as a headset in its jack.
    const ownEntry = group.find(({ label }) => label && first.label.endsWith(` - ${label}`))
    const repeated = ownEntry
      ? group.filter(device => device === ownEntry || device.deviceId === COMMUNICATIONS_DEVICE_ID)
      : group
    return devices.filter(device => !repeated.includes(device))
  }
  return first?.deviceId
    ? [{ deviceId: DEFAULT_AUDIO_DEVICE_ID, groupId: '', label: '' }, ...devices]
    : devices
}

function replaceMissingDevices({ inputs, outputs }: AudioDevices): void {
  const { inputDeviceId, outputDeviceId } = store.get(audioDevicePreferencesAtom)
  const input = findReplacement(inputs, inputDeviceId)
  const output = findReplacement(outputs, outputDeviceId)
  if (input) selectAudioInput(input)
  if (output) selectAudioOutput(output)
}

function findReplacement(devices: AudioDevice[], selectedId: string): string | undefined {
  const identified = devices.filter(device => device.deviceId !== '')
  return identified.some(device => device.deviceId === selectedId) ? undefined : identified[0]?.deviceId
}
