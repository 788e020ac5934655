// Mixes the audio of a conference: each party hears all others, but not itself.

interface PartyNodes {
  /** Mutes and unmutes the user for this party. */
  microphone: GainNode
  sent: MediaStreamAudioDestinationNode
  /** Chromium only processes the audio of a remote party while an element plays it. */
  pump: HTMLAudioElement
}

export class AudioMixer {
  readonly #context = new AudioContext()
  readonly #heard = this.#context.createMediaStreamDestination()
  readonly #voices = new Map<string, PartyNodes>()

  constructor(
    private readonly microphone: MediaStreamTrack,
    parties: ReadonlyMap<string, MediaStream>,
  ) {
    const user = this.#context.createMediaStreamSource(new MediaStream([microphone]))
    for (const [id, stream] of parties) {
      const voice = {
        microphone: this.#context.createGain(),
        sent: this.#context.createMediaStreamDestination(),
        pump: new Audio(),
      }
      user.connect(voice.microphone).connect(voice.sent)
      voice.pump.muted = true
      voice.pump.srcObject = stream
      this.#voices.set(id, voice)
    }
    for (const [speaker, stream] of parties) {
      const source = this.#context.createMediaStreamSource(stream)
      source.connect(this.#heard)
      for (const [listener, { sent }] of this.#voices) if (listener !== speaker) source.connect(sent)
    }
    void this.#context.resume()
  }

  /** The audio that the user hears. */
  get heard(): MediaStream {
    return this.#heard.stream
  }

  /** Returns the audio that this party hears. */
  sentTo(id: string): MediaStreamTrack | undefined {
    return this.#voices.get(id)?.sent.stream.getAudioTracks()[0]
  }

  setMicrophoneOpen(id: string, isOpen: boolean): void {
    const gain = this.#voices.get(id)?.microphone.gain
    if (gain) gain.value = isOpen ? 1 : 0
  }

  close(): void {
    for (const { pump } of this.#voices.values()) pump.srcObject = null
    this.microphone.stop()
    void this.#context.close()
  }
}
