// Connects the audio of all calls. What each party hears depends only on the call list: code that mutes, holds, merges
// or ends calls updates the list, and this class adjusts the audio.
import { getDefaultStore } from 'jotai'
import { FeatureFlag, getFeatureFlagState } from '@/core/analytics/feature-flags'
import { SipClientAnalyticsEvent } from '@/core/analytics/sip-client-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { showErrorToast, showWarningToast } from '@/core/announcements/toasts'
import { createUserLogger } from '@/core/session/use-logger'
import { appI18n } from '@/core/texts/app-i18n'
import { getCurrentCallOrConference } from '@/telephony/calls/call-or-conference'
import {
  audioDevicePreferencesAtom,
  availableAudioDevicesAtom,
  DEFAULT_AUDIO_DEVICE_ID,
  microphonePermissionAtom,
} from '../audio/audio-devices'
import { AudioMixer } from '../audio/audio-mixer'
import { Microphone } from '../audio/microphone'
import { activeCallUuidAtom, callListAtom, conferenceAtom, getCall, getCalls } from '../calls/call-list'
import { isConnectedNotOnHold, isSoftphoneCall } from '../calls/call-rules'
import type { SipCall } from '../sip/sip-call'
import { getSipClient } from '../sip/sip-state'

/** After a failure, the system may need a moment to change to another speaker. */
const RESTART_DELAY_MS = 1_000

const store = getDefaultStore()
const logger = createUserLogger('Webphone')

/** Connects the microphone and the speaker to the softphone's calls, and mixes their audio. Doesn't play ringtones. */
export class CallAudioRouter {
  readonly #microphone = new Microphone(() => void this.#changeMicrophone())
  readonly #unsubscribeAll: (() => void)[]
  /** `key` identifies the microphone and the calls that are mixed. Without a mixer, they are connected directly. */
  #mix: { key: string; mixer: AudioMixer | undefined } | undefined
  #inputDeviceId = store.get(audioDevicePreferencesAtom).inputDeviceId
  #outputDeviceId: string | undefined
  #restartTimer: ReturnType<typeof setTimeout> | undefined
  #isUpdating = false
  #needsUpdate = false

  constructor(private readonly elementId: string) {
    const update = () => void this.update()
    const atoms = [callListAtom, activeCallUuidAtom, conferenceAtom, audioDevicePreferencesAtom]
    this.#unsubscribeAll = [
      ...atoms.map(watchedAtom => store.sub(watchedAtom, update)),
      // An unplugged device is only replaced while this atom has a subscriber.
      store.sub(availableAudioDevicesAtom, () => this.#handleDeviceChange()),
      store.sub(microphonePermissionAtom, showMicrophoneWithdrawnError),
    ]
  }

  /** The microphone for new calls. */
  readonly microphone = {
    open: async (): Promise<void> => {
      try {
        await this.#microphone.open()
      } catch (error) {
        showMicrophoneError(error)
        throw error
      }
    },
    copy: () => this.#microphone.copy(),
  }

  /**
   * Adjusts the audio to the call list. Updates run one after another, and again if something has changed in the
   * meantime.
   */
  async update(): Promise<void> {
    this.#needsUpdate = true
    if (this.#isUpdating) return
    this.#isUpdating = true
    while (this.#needsUpdate) {
      this.#needsUpdate = false
      try {
        await this.#applyCallList()
      } catch (error) {
        logger.error('The sound of the calls could not be arranged', error)
      }
    }
    this.#isUpdating = false
  }

  close(): void {
    for (const unsubscribe of this.#unsubscribeAll) unsubscribe()
    this.#release()
  }

  async #applyCallList(): Promise<void> {
    const calls = [...getCalls().values()].filter(isSoftphoneCall)
    if (calls.length === 0) return this.#release()
    this.#applyMicrophonePreference()
    // Firefox plays a stream on the previous speaker if the stream starts before the new one is set.
    await this.#applySpeakerPreference()
    const client = getSipClient()
    const sessions = calls.flatMap(({ callUuid }) => client?.getCall(callUuid) ?? [])
    const established = sessions.filter(session => session.isEstablished)
    const parties = established.filter(isInCurrentConversation)
    const outdated = this.#updateMix(parties)
    const callUuid = getCurrentCallOrConference()?.activeCall.callUuid
    const earlyMediaCalls = sessions.filter(session => session.callUuid === callUuid && session.hasEarlyMedia)
    this.#play(parties.length > 0 ? parties : earlyMediaCalls)
    for (const session of established) {
      const isAudible = parties.includes(session) && !getCall(session.callUuid)?.isMuted
      try {
        await this.#updateSentTrack(session, isAudible)
      } catch (error) {
        // The error is only logged, because the other calls must still be updated.
        logger.warn('Failed to set what a call sends', { callUuid: session.callUuid, error })
        const { MuteFailure, UnmuteFailure } = SipClientAnalyticsEvent
        telemetry.track(AnalyticsNamespace.SIP_CLIENT, isAudible ? UnmuteFailure : MuteFailure, {
          call_uuid: session.callUuid,
        })
      }
    }
    outdated?.close()
  }

  /**
   * Creates a new mix if the parties have changed. Returns the old one, which must be closed only when the new one is
   * in use.
   */
  #updateMix(parties: SipCall[]): AudioMixer | undefined {
    const isNeeded =
      this.#microphone.isOpen && (parties.length > 1 || (parties.length === 1 && !isLoneCallDirect()))
    const key = isNeeded ? [this.#microphone.id, ...parties.map(party => party.callUuid)].join() : ''
    if (key === (this.#mix?.key ?? '')) return undefined
    const outdated = this.#mix?.mixer
    const streams = parties.map(party => [party.callUuid, new MediaStream(party.receivedTracks)] as const)
    this.#mix = isNeeded ? { key, mixer: this.#createMixer(new Map(streams)) } : undefined
    return outdated
  }

  #createMixer(streams: ReadonlyMap<string, MediaStream>): AudioMixer | undefined {
    try {
      return new AudioMixer(this.#microphone.copy(), streams, () => this.#restartSoon())
    } catch (error) {
      logger.warn('The calls cannot be mixed', { error })
      if (streams.size > 1) showWarningToast({ message: appI18n.t('webPhone.callError.conferenceNotMixed') })
      return undefined
    }
  }

  async #updateSentTrack(session: SipCall, isAudible: boolean): Promise<void> {
    const { sentTrack } = session
    const mixedTrack = this.#mix?.mixer?.getSentTrack(session.callUuid)
    this.#mix?.mixer?.setMicrophoneOpen(session.callUuid, isAudible)
    const isCurrent = mixedTrack ? sentTrack === mixedTrack : this.#microphone.isCopy(sentTrack)
    const track = isCurrent ? sentTrack : (mixedTrack ?? this.#microphone.copy())
    if (!track) return
    track.enabled = mixedTrack !== undefined || isAudible
    if (isCurrent) return
    await session.send(track)
    sentTrack?.stop()
  }

  #play(parties: SipCall[]): void {
    const element = this.#element
    if (!element) return
    const stream = this.#mix?.mixer?.output
    const tracks = stream?.getTracks() ?? parties.flatMap(party => party.receivedTracks)
    const playing = element.srcObject instanceof MediaStream ? element.srcObject.getTracks() : []
    if (playing.length === tracks.length && tracks.every(track => playing.includes(track))) return
    element.onerror = () => this.#restartSoon()
    element.srcObject = tracks.length > 0 ? (stream ?? new MediaStream(tracks)) : null
    if (tracks.length > 0) element.play().catch(error => logger.warn('The call cannot be played', { error }))
  }

  /**
   * Connects the audio again after a speaker has failed, for example because it was unplugged or switched off. Chromium
   * doesn't do this, so the call would stay silent.
   */
  #restartSoon(): void {
    clearTimeout(this.#restartTimer)
    this.#restartTimer = setTimeout(() => {
      logger.warn('The speaker has failed, connecting the audio again')
      this.#disconnectSpeaker()
      void this.update()
    }, RESTART_DELAY_MS)
  }

  #applyMicrophonePreference(): void {
    const { inputDeviceId } = store.get(audioDevicePreferencesAtom)
    if (inputDeviceId === this.#inputDeviceId) return
    this.#inputDeviceId = inputDeviceId
    if (this.#microphone.isOpen) void this.#changeMicrophone()
  }

  async #applySpeakerPreference(): Promise<void> {
    const { outputDeviceId } = store.get(audioDevicePreferencesAtom)
    const element = this.#element
    if (outputDeviceId === this.#outputDeviceId || !element || !('setSinkId' in element)) return
    try {
      await element.setSinkId(outputDeviceId === DEFAULT_AUDIO_DEVICE_ID ? '' : outputDeviceId)
      this.#outputDeviceId = outputDeviceId
    } catch (error) {
      // The calls stay on the current speaker. The next update tries again: the speaker may be plugged in by then, and
      // Firefox accepts it only after the microphone has opened.
      this.#outputDeviceId = undefined
      logger.warn('Audio output device cannot be used', { error })
    }
  }

  #handleDeviceChange(): void {
    const hasInput = store.get(availableAudioDevicesAtom).inputs.length > 0
    void (hasInput && this.#microphone.isLost ? this.#changeMicrophone() : this.update())
  }

  async #changeMicrophone(): Promise<void> {
    try {
      await this.#microphone.change()
      await this.update()
    } catch (error) {
      showMicrophoneError(error)
    }
  }

  #release(): void {
    clearTimeout(this.#restartTimer)
    this.#disconnectSpeaker()
    this.#microphone.close()
  }

  #disconnectSpeaker(): void {
    this.#mix?.mixer?.close()
    this.#mix = undefined
    if (this.#element) this.#element.srcObject = null
  }

  get #element(): HTMLAudioElement | undefined {
    const element = document.getElementById(this.elementId)
    return element instanceof HTMLAudioElement ? element : undefined
  }
}

/** Returns whether a single call is connected directly, without the mixer. */
function isLoneCallDirect(): boolean {
  return getFeatureFlagState(FeatureFlag.WebphoneSingleCallAudioBypass).isEnabled
}

/** Returns whether the call is the current one, or in a conference with it, and isn't on hold. */
function isInCurrentConversation({ callUuid }: SipCall): boolean {
  return (
    getCurrentCallOrConference()?.calls.some(
      call => call.callUuid === callUuid && isConnectedNotOnHold(call),
    ) ?? false
  )
}

/**
 * Shows an error if the permission is withdrawn during a call. Otherwise the user would not notice that the remote
 * party hears nothing.
 */
function showMicrophoneWithdrawnError(): void {
  const isInUse = [...getCalls().values()].some(isSoftphoneCall)
  if (isInUse && store.get(microphonePermissionAtom) === 'denied') showMicrophoneDeniedError()
}

function showMicrophoneDeniedError(): void {
  showErrorToast({
    // If the user refuses the permission during a call, the browser reports an error and a change of the permission.
    id: 'microphone-denied',
    message: appI18n.t('webPhone.callError.microphoneDisabled'),
    description: appI18n.t('webPhone.callError.microphoneEnableText'),
  })
}

function showMicrophoneError(error: unknown): void {
  const name = error instanceof Error ? error.name : undefined
  if (name === 'NotAllowedError') {
    logger.warn('The microphone is not allowed')
    showMicrophoneDeniedError()
  } else if (name === 'NotFoundError') {
    logger.warn('No microphone found')
    showErrorToast({
      message: appI18n.t('webPhone.callError.microphoneMissing'),
      description: appI18n.t('webPhone.callError.microphoneMissingText'),
    })
  } else if (name === 'NotReadableError') {
    logger.warn('Microphone is in use by another application')
    showErrorToast({
      message: appI18n.t('webPhone.callError.microphoneInUse'),
      description: appI18n.t('webPhone.callError.microphoneInUseText'),
    })
  } else logger.error('Failed to get audio input stream', error)
}
