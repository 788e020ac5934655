import { act, renderHook, waitFor } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { RESET } from 'jotai/utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { audioDevicePreferencesAtom } from './audio-devices'
import { useAudioSettings } from './use-audio-settings'

type Device = Pick<MediaDeviceInfo, 'deviceId' | 'groupId' | 'kind' | 'label'>

const device = (kind: MediaDeviceInfo['kind'], deviceId: string, groupId: string, label = ''): Device => ({
  kind,
  deviceId,
  groupId,
  label,
})
const BUILT_IN = [
  device('audioinput', 'default', 'g1'),
  device('audioinput', 'mic', 'g1'),
  device('audiooutput', 'speaker', 'g1'),
]
const HEADSET = [device('audioinput', 'headset-mic', 'g2'), device('audiooutput', 'headset', 'g2')]

let devices: Device[]
let mediaDevices: EventTarget & { enumerateDevices: () => Promise<Device[]> }
let permission: EventTarget & { state: string }

beforeEach(() => {
  devices = []
  mediaDevices = Object.assign(new EventTarget(), { enumerateDevices: vi.fn(async () => devices) })
  permission = Object.assign(new EventTarget(), { state: 'prompt' })
  vi.stubGlobal('navigator', { mediaDevices, permissions: { query: async () => permission } })
})
afterEach(() => {
  getDefaultStore().set(audioDevicePreferencesAtom, RESET)
  vi.unstubAllGlobals()
})

async function renderSettings() {
  const { result } = renderHook(() => [useAudioSettings(), useAudioSettings()])
  const read = () => {
    const [settings] = result.current
    if (!settings) throw new Error('Nothing was drawn.')
    const { input, output } = settings
    const ids = [...input.devices, ...output.devices].map(entry => entry.deviceId)
    return { permission: settings.permission, ids, input: input.preference[0], output: output.preference[0] }
  }
  const plug = (next: Device[]) => {
    devices = next
    act(() => void mediaDevices.dispatchEvent(new Event('devicechange')))
  }
  await waitFor(() => expect(mediaDevices.enumerateDevices).toHaveBeenCalledOnce())
  return { result, read, plug }
}

it('replaces a selected device that was unplugged, and does not switch back automatically', async () => {
  const { result, read, plug } = await renderSettings()
  plug([...BUILT_IN, ...HEADSET])
  await waitFor(() => expect(read().ids).toEqual(['default', 'headset-mic', 'default', 'speaker', 'headset']))
  act(() => result.current[0]?.output.preference[1]('headset'))
  expect(read()).toMatchObject({ input: 'default', output: 'headset' })
  plug(BUILT_IN)
  await waitFor(() => expect(read().output).toBe('default'))
  plug([...BUILT_IN, ...HEADSET])
  await waitFor(() => expect(read().ids).toHaveLength(5))
  expect(read().output).toBe('default')
})

it('lists a headset in the jack of the default device’s sound card', async () => {
  const { read, plug } = await renderSettings()
  plug([
    device('audioinput', 'default', 'g1', 'Default - Microphone Array (Realtek Audio)'),
    device('audioinput', 'communications', 'g1', 'Communications - Headset (Realtek Audio)'),
    device('audioinput', 'headset', 'g1', 'Headset (Realtek Audio)'),
    device('audioinput', 'built-in', 'g1', 'Microphone Array (Realtek Audio)'),
    device('audiooutput', 'speaker', 'g1', 'Speaker (Realtek Audio)'),
  ])
  await waitFor(() => expect(read().ids).toEqual(['default', 'headset', 'default', 'speaker']))
})

it('reads the permission again when the user comes back from the system’s settings', async () => {
  permission.state = 'denied'
  const { read } = await renderSettings()
  await waitFor(() => expect(read().permission).toBe('denied'))
  permission.state = 'granted'
  act(() => void window.dispatchEvent(new Event('focus')))
  await waitFor(() => expect(read().permission).toBe('granted'))
})

it('updates the names of the devices once the microphone is allowed', async () => {
  const { read, plug } = await renderSettings()
  plug([device('audioinput', '', ''), device('audiooutput', '', '')])
  await waitFor(() =>
    expect(read()).toMatchObject({ permission: 'prompt', ids: ['', ''], output: 'default' }),
  )
  devices = BUILT_IN
  permission.state = 'granted'
  act(() => void permission.dispatchEvent(new Event('change')))
  await waitFor(() =>
    expect(read()).toMatchObject({ permission: 'granted', ids: ['default', 'default', 'speaker'] }),
  )
})
