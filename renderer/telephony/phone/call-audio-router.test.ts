import { getDefaultStore } from 'jotai'
import { RESET } from 'jotai/utils'
import { afterEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import {
  audioDevicePreferencesAtom,
  microphonePermissionAtom,
  selectAudioOutput,
} from '../audio/audio-devices'
import { addToConference, removeCall, setCurrentCall, upsertCall } from '../calls/call-list'
import { sipInstanceAtom } from '../sip/sip-state'
import { CallAudioRouter } from './call-audio-router'

const speaker = { kind: 'audiooutput', deviceId: 'speaker', groupId: 'g1' }
const headset = { kind: 'audiooutput', deviceId: 'headset', groupId: 'g2' }
const CALL = {
  callUuid: 'a',
  status: 'CONNECTED',
  callSource: 'softphone',
  direction: 'inbound',
  number: '1',
  name: null,
  startTime: null,
  isOnHold: false,
  isMuted: false,
} as const

afterEach(() => {
  for (const callUuid of ['a', 'b']) removeCall(callUuid)
  getDefaultStore().set(sipInstanceAtom, undefined)
  getDefaultStore().set(audioDevicePreferencesAtom, RESET)
  document.getElementById('callAudio')?.remove()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

it('switches to the default speaker when the headset is unplugged, whatever page is open', async () => {
  let devices = [speaker, headset]
  const mediaDevices = Object.assign(new EventTarget(), { enumerateDevices: async () => devices })
  vi.stubGlobal('navigator', { mediaDevices, permissions: { query: async () => new EventTarget() } })
  vi.stubGlobal('MediaStream', class {})
  const setSinkId = vi.fn(async () => {})
  document.body.append(Object.assign(document.createElement('audio'), { id: 'callAudio', setSinkId }))
  upsertCall(CALL)
  selectAudioOutput('headset')
  const sound = new CallAudioRouter('callAudio')
  await sound.update()
  expect(setSinkId).toHaveBeenLastCalledWith('headset')

  devices = [speaker]
  mediaDevices.dispatchEvent(new Event('devicechange'))
  await expect.poll(() => setSinkId.mock.lastCall).toEqual([''])

  sound.close()
})

it('plays a call only after the browser has changed to the selected speaker', async () => {
  vi.stubGlobal('MediaStream', class {})
  let finishSpeakerChange = () => {}
  const setSinkId = vi.fn(
    () =>
      new Promise<void>(resolve => {
        finishSpeakerChange = resolve
      }),
  )
  const play = vi.fn(async () => {})
  document.body.append(
    Object.assign(document.createElement('audio'), { id: 'callAudio', setSinkId, play, srcObject: null }),
  )
  const session = { callUuid: 'a', isEstablished: true, receivedTracks: [{}] }
  getDefaultStore().set(sipInstanceAtom, Object.assign(Object.create(null), { getCall: () => session }))
  upsertCall(CALL)
  setCurrentCall('a')
  selectAudioOutput('headset')

  const sound = new CallAudioRouter('callAudio')
  const update = sound.update()
  await expect.poll(() => setSinkId.mock.lastCall).toEqual(['headset'])
  expect(play).not.toHaveBeenCalled()
  finishSpeakerChange()
  await update
  expect(play).toHaveBeenCalled()
  sound.close()
})

it('shows a single error when the user refuses the microphone during a call', async () => {
  const permission = Object.assign(new EventTarget(), { state: 'prompt' })
  const getUserMedia = async () => {
    throw Object.assign(new Error('Permission denied'), { name: 'NotAllowedError' })
  }
  const mediaDevices = Object.assign(new EventTarget(), { enumerateDevices: async () => [], getUserMedia })
  vi.stubGlobal('navigator', { mediaDevices, permissions: { query: async () => permission } })
  const createToast = vi.spyOn(appToaster, 'create')
  upsertCall(CALL)
  const sound = new CallAudioRouter('callAudio')
  await expect(sound.microphone.open()).rejects.toThrow('Permission denied')
  permission.state = 'denied'
  permission.dispatchEvent(new Event('change'))
  await expect.poll(() => getDefaultStore().get(microphonePermissionAtom)).toBe('denied')
  expect(createToast).toHaveBeenCalledTimes(2)
  expect(appToaster.getVisibleToasts()).toMatchObject([{ title: 'Microphone permissions are disabled!' }])
  sound.close()
})

it('connects the callers of a conference directly if the browser cannot mix their audio', async () => {
  class Track {
    readyState = 'live'
    enabled = true
    addEventListener() {}
    stop() {}
    clone = () => new Track()
  }
  const closeContext = vi.fn(async () => {})
  class AudioContext {
    close = closeContext
    createMediaStreamDestination() {}
    createMediaStreamSource() {
      throw new Error('The sample rates differ.')
    }
  }
  const getUserMedia = async () => ({ getAudioTracks: () => [new Track()] })
  const mediaDevices = Object.assign(new EventTarget(), { enumerateDevices: async () => [], getUserMedia })
  vi.stubGlobal('navigator', { mediaDevices, permissions: { query: async () => new EventTarget() } })
  vi.stubGlobal('MediaStream', class {})
  vi.stubGlobal('AudioContext', AudioContext)
  const createToast = vi.spyOn(appToaster, 'create')
  const sessions = ['a', 'b'].map(callUuid => ({
    callUuid,
    isEstablished: true,
    receivedTracks: [],
    sentTrack: null as Track | null,
    async send(track: Track) {
      this.sentTrack = track
    },
  }))
  const getCall = (callUuid: string) => sessions.find(session => session.callUuid === callUuid)
  getDefaultStore().set(sipInstanceAtom, Object.assign(Object.create(null), { getCall }))
  for (const { callUuid } of sessions) upsertCall({ ...CALL, callUuid, isMuted: callUuid === 'b' })
  addToConference(['a', 'b'])
  setCurrentCall('a')
  const sound = new CallAudioRouter('callAudio')
  await sound.microphone.open()
  await sound.update()
  await sound.update()
  expect(sessions.map(({ sentTrack }) => sentTrack?.enabled)).toEqual([true, false])
  expect(closeContext).toHaveBeenCalledOnce()
  expect(createToast).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ title: "The callers can't hear each other." }),
  )
  sound.close()
})

it.each(['the speaker of the call', 'the default speaker, which drives the mixer'])(
  'restores the sound of a call after a failure of %s',
  async failing => {
    class Track extends EventTarget {
      readyState = 'live'
      stop() {}
      clone = () => new Track()
    }
    class Stream {
      tracks = [new Track()]
      getTracks = () => this.tracks
      getAudioTracks = () => this.tracks
    }
    const contexts: AudioContext[] = []
    class AudioContext extends EventTarget {
      close = vi.fn(async () => {})
      resume = async () => {}
      createMediaStreamDestination = () => ({ stream: new Stream() })
      createMediaStreamSource = () => ({ connect: (node: unknown) => node })
      createGain = () => ({ gain: {}, connect: (node: unknown) => node })
      constructor() {
        super()
        contexts.push(this)
      }
    }
    const mediaDevices = Object.assign(new EventTarget(), {
      enumerateDevices: async () => [],
      getUserMedia: async () => new Stream(),
    })
    vi.stubGlobal('navigator', { mediaDevices, permissions: { query: async () => new EventTarget() } })
    vi.stubGlobal('MediaStream', Stream)
    vi.stubGlobal('AudioContext', AudioContext)
    const play = vi.fn(async () => {})
    const element = Object.assign(document.createElement('audio'), { id: 'callAudio', play, srcObject: null })
    document.body.append(element)
    const session = { callUuid: 'a', isEstablished: true, receivedTracks: [], sentTrack: null, send: vi.fn() }
    getDefaultStore().set(sipInstanceAtom, Object.assign(Object.create(null), { getCall: () => session }))
    upsertCall(CALL)
    setCurrentCall('a')
    const sound = new CallAudioRouter('callAudio')
    await sound.microphone.open()
    await sound.update()
    expect(play).toHaveBeenCalledOnce()

    const source = failing === 'the speaker of the call' ? element : contexts[0]
    vi.useFakeTimers()
    source?.dispatchEvent(new Event('error'))
    await vi.advanceTimersByTimeAsync(1_000)
    vi.useRealTimers()
    expect(play).toHaveBeenCalledTimes(2)
    expect(contexts).toHaveLength(2)
    expect(contexts[0]?.close).toHaveBeenCalledOnce()
    sound.close()
  },
)
