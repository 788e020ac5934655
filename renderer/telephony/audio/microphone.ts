// Captures the microphone once for all calls, while there are any. Each call sends its own copy of the track.
import { getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import { audioDevicePreferencesAtom, DEFAULT_AUDIO_DEVICE_ID } from './audio-devices'

const logger = createUserLogger('Webphone')

export class Microphone {
  #capture: Promise<MediaStreamTrack> | undefined
  #track: MediaStreamTrack | undefined
  /** Maps each copy to its original track. */
  readonly #copies = new Map<MediaStreamTrack, MediaStreamTrack>()

  /** `onLost` is called when the device is unplugged during use. */
  constructor(private readonly onLost: () => void) {}

  get isOpen(): boolean {
    return this.#track !== undefined
  }

  /** Whether the device was unplugged during use, and no other could be captured. */
  get isLost(): boolean {
    return this.#track?.readyState === 'ended' && !this.#capture
  }

  /** The id of the captured track. It changes when another device is captured. */
  get id(): string | undefined {
    return this.#track?.id
  }

  /** Rejects if there is no microphone or the user doesn't allow it. */
  async open(): Promise<void> {
    await (this.#capture ?? this.#start())
  }

  /** Returns a new track for a call to send. */
  copy(): MediaStreamTrack {
    if (!this.#track) throw new Error('The microphone is closed.')
    for (const copy of this.#copies.keys()) if (copy.readyState === 'ended') this.#copies.delete(copy)
    const copy = this.#track.clone()
    this.#copies.set(copy, this.#track)
    return copy
  }

  /** Returns whether the track is a live copy of the current capture. */
  isCopy(track: MediaStreamTrack | null): boolean {
    return track !== null && track.readyState === 'live' && this.#copies.get(track) === this.#track
  }

  /** Captures the newly selected device. Calls must then replace their copies. */
  async change(): Promise<void> {
    const previous = this.#track
    await this.#start()
    previous?.stop()
  }

  close(): void {
    this.#track?.stop()
    for (const copy of this.#copies.keys()) copy.stop()
    this.#copies.clear()
    this.#track = undefined
    this.#capture = undefined
  }

  async #start(): Promise<void> {
    const capture = captureSelectedDevice()
    this.#capture = capture
    try {
      const track = await capture
      if (this.#capture === capture) {
        this.#track = track
        track.addEventListener('ended', this.onLost)
      } else track.stop() // The microphone was closed or changed in the meantime.
    } catch (error) {
      // The next call of `open` tries again.
      if (this.#capture === capture) this.#capture = undefined
      throw error
    }
  }
}

async function captureSelectedDevice(): Promise<MediaStreamTrack> {
  const { inputDeviceId } = getDefaultStore().get(audioDevicePreferencesAtom)
  if (inputDeviceId === DEFAULT_AUDIO_DEVICE_ID) return capture(true)
  try {
    return await capture({ deviceId: { exact: inputDeviceId } })
  } catch (error) {
    const isMissing =
      error instanceof Error && (error.name === 'NotFoundError' || error.name === 'OverconstrainedError')
    if (!isMissing) throw error
    logger.warn('Preferred audio device unavailable, falling back to default', { errorType: error.name })
    return capture(true)
  }
}

/** Makes the browser reveal the names of the devices. Firefox only does so after the page has captured audio. */
export async function revealAudioDeviceNames(): Promise<void> {
  try {
    const track = await capture(true)
    track.stop()
  } catch (error) {
    logger.warn('The audio devices stay unnamed', { error })
  }
}

async function capture(audio: MediaTrackConstraints | true): Promise<MediaStreamTrack> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio, video: false })
  const track = stream.getAudioTracks()[0]
  if (!track) throw new Error('The microphone gives no sound.')
  // The devices may have names from now on. Firefox doesn't report this change.
  navigator.mediaDevices.dispatchEvent(new Event('devicechange'))
  return track
}
