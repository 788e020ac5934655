// The microphone is captured once for all calls, and only while there are any. Each call sends a copy of its own.
import { getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import { audioDevicePreferencesAtom, DEFAULT_DEVICE_ID } from './audio-devices'

const logger = createUserLogger('Webphone')

export class Microphone {
  #capture: Promise<MediaStreamTrack> | undefined
  #track: MediaStreamTrack | undefined
  /** Each with the track that it was made of. */
  readonly #copies = new Map<MediaStreamTrack, MediaStreamTrack>()

  /** `onLost`: the device has gone while it was in use. */
  constructor(private readonly onLost: () => void) {}

  get isOpen(): boolean {
    return this.#track !== undefined
  }

  /** Another one for each device. */
  get id(): string | undefined {
    return this.#track?.id
  }

  /** Fails when there is no microphone, or none that the page may use. */
  async open(): Promise<void> {
    await (this.#capture ?? this.#start())
  }

  /** What a call sends. */
  copy(): MediaStreamTrack {
    if (!this.#track) throw new Error('The microphone is closed.')
    for (const copy of this.#copies.keys()) if (copy.readyState === 'ended') this.#copies.delete(copy)
    const copy = this.#track.clone()
    this.#copies.set(copy, this.#track)
    return copy
  }

  /** Whether the track carries what the microphone hears now. */
  isCopy(track: MediaStreamTrack | null): boolean {
    return track !== null && track.readyState === 'live' && this.#copies.get(track) === this.#track
  }

  /** Listens through the device that is chosen now. Whoever holds a copy takes a new one. */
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
    const capture = captureChosenDevice()
    this.#capture = capture
    try {
      const track = await capture
      if (this.#capture === capture) {
        this.#track = track
        track.addEventListener('ended', this.onLost)
      } else track.stop() // Closed or changed meanwhile.
    } catch (error) {
      // The next call tries anew.
      if (this.#capture === capture) this.#capture = undefined
      throw error
    }
  }
}

async function captureChosenDevice(): Promise<MediaStreamTrack> {
  const { inputDeviceId } = getDefaultStore().get(audioDevicePreferencesAtom)
  if (inputDeviceId === DEFAULT_DEVICE_ID) return capture(true)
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

/** Has the browser name the devices of the machine. Firefox does so only after the page has captured sound. */
export async function revealAudioDevices(): Promise<void> {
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
  // The devices may have names only now, which Firefox doesn't announce.
  navigator.mediaDevices.dispatchEvent(new Event('devicechange'))
  return track
}
