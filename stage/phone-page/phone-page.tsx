// The app's softphone without any of its screens, controlled by journeys. The microphone plays a tone.
import { QueryClientProvider } from '@tanstack/react-query'
import { getDefaultStore } from 'jotai'
import { useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { setFeatureFlagSource } from '@/core/analytics/feature-flags'
import { queryClient } from '@/core/cache/query-client'
import { setAppSessionJwts } from '@/core/session/auth-state'
import { selectPbxAndLoadSession } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { createTrackedLinesAndLotsActions } from '@/core/settings/tracked-lines-and-lots'
import { getCalls } from '@/telephony/calls/call-list'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { usePhoneEndpoint } from '@/telephony/phone/use-phone-endpoint'
import { useSipHandler } from '@/telephony/phone/use-sip-handler'
import { hearsTone, installMockMicrophone } from '../page-sound'

const AUDIO_ELEMENT_ID = 'callAudio'

/** The phone state that screens receive. */
let state: ReturnType<typeof usePhoneEndpoint>['state'] | undefined
let finalCallEnds = 0
let connections: RTCPeerConnection[] = []

function Phone() {
  useSipHandler(AUDIO_ELEMENT_ID)
  const endpoint = usePhoneEndpoint({ onFinalCallEnd: () => finalCallEnds++ })
  useEffect(() => {
    state = endpoint.state
  })
  // biome-ignore lint/a11y/useMediaCaption: live calls have no captions
  return <audio id={AUDIO_ELEMENT_ID} autoPlay />
}

const phone = {
  ...phoneActions,

  /** Signs in, selects the PBX and turns the phone on. */
  async begin(tokens: { access: string; refresh: string }, pbxId: number): Promise<void> {
    setAppSessionJwts({ access_token: tokens.access, refresh_token: tokens.refresh })
    await selectPbxAndLoadSession(getApiFamilies(), pbxId)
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
    setFeatureFlagSource({
      onFeatureFlags: callback => {
        callback([], {})
        return () => {}
      },
      getFeatureFlagResult: () => ({ enabled: true }),
      reloadFeatureFlags: () => {},
    }),
  status: () => state?.phoneStatus,
  /** Returns the current calls. On a busy machine, the page renders them a moment later. */
  calls: () => [...getCalls().values()],
  conference: () => state?.phoneCalls.conference,
  parkingLots: () => state?.trackedParkingLots.map(({ targetNumber, presence }) => [targetNumber, presence]),
  /** Returns how often a call has ended while there was no other call. */
  countFinalCallEnds: () => finalCallEnds,

  /** Watches the presence of these extensions. */
  watch(extensions: { id: number; name: string; uuid: string }[]): void {
    const { addTrackedExtension } = createTrackedLinesAndLotsActions(
      getDefaultStore().get(userSessionDataAtom).pbxId,
    )
    for (const extension of extensions) addTrackedExtension(extension)
  },
  countPresences: () => state?.trackedExtensions.filter(({ presence }) => presence === 'available').length,

  /** Returns whether the audio connection of the last call is established. */
  isConnected: () => connections.at(-1)?.connectionState === 'connected',

  /** Returns an ID of the last call's audio connection. A new connection has another ID. */
  getConnectionId: () =>
    /a=ice-ufrag:(\S+)/.exec(connections.at(-1)?.currentLocalDescription?.sdp ?? '')?.[1],
  /** Simulates the loss of the audio connection, as after a change of the network, until it is renewed. */
  loseConnection(): void {
    const connection = connections.at(-1)
    if (!connection) throw new Error('There is no call.')
    const lostId = phone.getConnectionId()
    Object.defineProperty(connection, 'connectionState', { configurable: true, value: 'disconnected' })
    connection.dispatchEvent(new Event('connectionstatechange'))
    const handleSignalingChange = () => {
      if (phone.getConnectionId() === lostId) return
      connection.removeEventListener('signalingstatechange', handleSignalingChange)
      Reflect.deleteProperty(connection, 'connectionState')
      connection.dispatchEvent(new Event('connectionstatechange'))
    }
    connection.addEventListener('signalingstatechange', handleSignalingChange)
  },

  /** Returns what has arrived of the remote party's audio since the last call began. */
  async countSound(): Promise<{ packets: number; lost: number; concealedMs: number }> {
    const report = [...((await connections.at(-1)?.getStats())?.values() ?? [])]
    const sound = report.find(entry => entry.type === 'inbound-rtp') ?? {}
    const samplesPerMs = sound.totalSamplesReceived / sound.totalSamplesDuration / 1000
    return {
      packets: sound.packetsReceived,
      lost: sound.packetsLost,
      concealedMs: (sound.concealedSamples - sound.silentConcealedSamples) / samplesPerMs,
    }
  },

  /** Returns whether the speaker plays a tone of this frequency, now or before the time is up. */
  hears: (hertz: number, timeoutMs = 300) => hearsTone([hertz, timeoutMs]),
}

export type HeadlessPhoneControls = typeof phone

declare global {
  interface Window {
    phone: HeadlessPhoneControls
  }
}

window.RTCPeerConnection = class extends RTCPeerConnection {
  constructor(configuration?: RTCConfiguration) {
    super(configuration)
    connections = [this]
  }
}
installMockMicrophone()
window.phone = phone
