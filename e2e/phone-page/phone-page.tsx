// The app's softphone without any of its screens, for journeys to steer. The microphone hears a tone.
import { QueryClientProvider } from '@tanstack/react-query'
import { getDefaultStore } from 'jotai'
import { useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { setFlagSource } from '@/core/analytics/feature-flags'
import { queryClient } from '@/core/cache/query-client'
import { setAppSessionJwts } from '@/core/session/auth-state'
import { loadSession } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { createPbxMutators } from '@/core/settings/pbx-settings'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { usePhoneEndpoint } from '@/telephony/phone/use-phone-endpoint'
import { useSipHandler } from '@/telephony/phone/use-sip-handler'

const AUDIO_ELEMENT_ID = 'callAudio'
const FFT_SIZE = 4096
const AUDIBLE_DB = -60
const LISTENING_MS = 10

/** What screens are told. */
let state: ReturnType<typeof usePhoneEndpoint>['state'] | undefined
let conversations = 0
let connections: RTCPeerConnection[] = []

function Phone() {
  useSipHandler(AUDIO_ELEMENT_ID)
  const endpoint = usePhoneEndpoint({ onFinalCallEnd: () => conversations++ })
  useEffect(() => {
    state = endpoint.state
  })
  // biome-ignore lint/a11y/useMediaCaption: nobody could write down a call beforehand
  return <audio id={AUDIO_ELEMENT_ID} autoPlay />
}

const phone = {
  ...phoneActions,

  /** Signs in, chooses the PBX and takes the phone up. */
  async begin(tokens: { access: string; refresh: string }, pbxId: number): Promise<void> {
    setAppSessionJwts({ access_token: tokens.access, refresh_token: tokens.refresh })
    await loadSession(getApiFamilies(), pbxId)
    getDefaultStore().set(userSessionDataAtom, session => ({
      ...session,
      currentUserExtension: session.pbxExtensions?.[0],
    }))
    const root = document.getElementById('root')
    if (!root) throw new Error('The page has no root.')
    createRoot(root).render(
      <QueryClientProvider client={queryClient}>
        <Phone />
      </QueryClientProvider>,
    )
  },
  set: changeAppSettings,
  /** Turns every feature flag on. */
  enableFeatures: () =>
    setFlagSource({
      onFeatureFlags: callback => {
        callback([], {})
        return () => {}
      },
      getFeatureFlagResult: () => ({ enabled: true }),
      reloadFeatureFlags: () => {},
    }),
  status: () => state?.phoneStatus,
  calls: () => [...(state?.phoneCalls.list.callList.values() ?? [])],
  conference: () => state?.phoneCalls.conference,
  parkingLots: () => state?.trackedParkingLots.map(({ targetNumber, presence }) => [targetNumber, presence]),
  /** How often the last call has ended. */
  countConversations: () => conversations,

  /** Watches whether these people are free. */
  watch(extensions: { id: number; name: string; uuid: string }[]): void {
    const { addTrackedExtension } = createPbxMutators(getDefaultStore().get(userSessionDataAtom).pbxId)
    for (const extension of extensions) addTrackedExtension(extension)
  },
  countPresences: () => state?.trackedExtensions.filter(({ presence }) => presence === 'available').length,

  /** Whether the last call has its way for sound. */
  isConnected: () => connections.at(-1)?.connectionState === 'connected',

  /** What has arrived of the other side's sound since the last call began. */
  async countSound(): Promise<{ packets: number; lost: number; concealedMs: number }> {
    const report = [...((await connections.at(-1)?.getStats())?.values() ?? [])]
    const sound = report.find(entry => entry.type === 'inbound-rtp') ?? {}
    const samplesAMs = sound.totalSamplesReceived / sound.totalSamplesDuration / 1000
    return {
      packets: sound.packetsReceived,
      lost: sound.packetsLost,
      concealedMs: (sound.concealedSamples - sound.silentConcealedSamples) / samplesAMs,
    }
  },

  /** Whether a tone of so many hertz comes out of the speaker, now or within the time given. */
  async hears(hertz: number, patienceMs = 300): Promise<boolean> {
    const context = new AudioContext()
    const deadline = performance.now() + patienceMs
    let playing: MediaStream | undefined
    let analyser: AnalyserNode | undefined
    let beganAt = 0
    try {
      while (performance.now() < deadline) {
        const stream = findPlayingSound()
        if (stream !== playing) {
          playing = stream
          beganAt = performance.now()
          analyser = stream && new AnalyserNode(context, { fftSize: FFT_SIZE, smoothingTimeConstant: 0 })
          if (stream && analyser) context.createMediaStreamSource(stream).connect(analyser)
        }
        // The beginning of a tone sounds like every other.
        const isFilled = performance.now() - beganAt > (FFT_SIZE / context.sampleRate) * 1000
        if (analyser && isFilled && measure(analyser, hertz) > AUDIBLE_DB) return true
        await new Promise(resolve => setTimeout(resolve, LISTENING_MS))
      }
      return false
    } finally {
      await context.close()
    }
  },
}

function findPlayingSound(): MediaStream | undefined {
  const element = document.getElementById(AUDIO_ELEMENT_ID)
  const stream = element instanceof HTMLAudioElement ? element.srcObject : null
  return stream instanceof MediaStream && stream.getAudioTracks().length > 0 ? stream : undefined
}

/** In decibels. */
function measure(analyser: AnalyserNode, hertz: number): number {
  const levels = new Float32Array(analyser.frequencyBinCount)
  analyser.getFloatFrequencyData(levels)
  const bin = Math.round((hertz * FFT_SIZE) / analyser.context.sampleRate)
  return Math.max(...levels.slice(bin - 1, bin + 2))
}

export type TestPhone = typeof phone

declare global {
  interface Window {
    phone: TestPhone
    /** What the microphone hears, in hertz. */
    voice: number
  }
}

window.RTCPeerConnection = class extends RTCPeerConnection {
  constructor(configuration?: RTCConfiguration) {
    super(configuration)
    connections = [this]
  }
}
navigator.mediaDevices.getUserMedia = async () => {
  const context = new AudioContext()
  const oscillator = new OscillatorNode(context, { frequency: window.voice })
  const microphone = context.createMediaStreamDestination()
  oscillator.connect(new GainNode(context, { gain: 0.3 })).connect(microphone)
  oscillator.start()
  for (const track of microphone.stream.getTracks()) {
    track.stop = () => {
      MediaStreamTrack.prototype.stop.call(track)
      void context.close()
    }
  }
  return microphone.stream
}
window.phone = phone
