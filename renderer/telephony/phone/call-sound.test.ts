/*
 * Drives a CallSound through the loss of its output device and checks which sink the call's audio
 * element ends up on. The browser's device list, permissions and setSinkId are faked, while the
 * call list and the stored output preference are the real shared ones, so the test clears them at
 * its end.
 */
import { getDefaultStore } from 'jotai'
import { RESET } from 'jotai/utils'
import { expect, it, vi } from 'vitest'
import { audioDevicePreferencesAtom, chooseAudioOutput } from '../audio/audio-devices'
import { removeCall, upsertCall } from '../calls/call-list'
import { CallSound } from './call-sound'

const speaker = { kind: 'audiooutput', deviceId: 'speaker', groupId: 'g1' }
const headset = { kind: 'audiooutput', deviceId: 'headset', groupId: 'g2' }

it('takes the sound of a call to the system’s default when the headset is pulled out, whatever page is open', async () => {
  // The fake enumerateDevices reads this variable at every call, so the later reassignment is what
  // unplugs the headset. The devicechange event carries no list itself.
  let devices = [speaker, headset]
  const mediaDevices = Object.assign(new EventTarget(), { enumerateDevices: async () => devices })
  vi.stubGlobal('navigator', { mediaDevices, permissions: { query: async () => new EventTarget() } })
  vi.stubGlobal('MediaStream', class {})
  const setSinkId = vi.fn(async () => {})
  document.body.append(Object.assign(document.createElement('audio'), { id: 'callAudio', setSinkId }))
  const rest = { number: '1', name: null, startTime: null, isOnHold: false, isMuted: false } as const
  upsertCall({ callUuid: 'a', status: 'CONNECTED', callSource: 'softphone', direction: 'inbound', ...rest })
  chooseAudioOutput('headset')
  const sound = new CallSound('callAudio')
  await sound.update()
  expect(setSinkId).toHaveBeenLastCalledWith('headset')

  devices = [speaker]
  mediaDevices.dispatchEvent(new Event('devicechange'))
  // Dispatching the event doesn't wait for the asynchronous device lookup, so the last sink is
  // polled.
  await expect.poll(() => setSinkId.mock.lastCall).toEqual([''])

  sound.close()
  removeCall('a')
  getDefaultStore().set(audioDevicePreferencesAtom, RESET)
  vi.unstubAllGlobals()
})
