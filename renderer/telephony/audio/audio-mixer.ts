// Mixes the audio of a conference: each party hears all others, but not itself.

interface PartyNodes {
  /** Mutes and unmutes the user for this party. */
  microphone: GainNode
  sent: MediaStreamAudioDestinationNode
  /** Chromium only processes the audio of a remote party while an element plays it. */
  mutedPlayer: HTMLAudioElement
}

export class AudioMixer {
  readonly #context = new AudioContext()
  readonly #outputNode = this.#context.createMediaStreamDestination()
  readonly #parties = new Map<string, PartyNodes>()

  /**
   * Throws if the browser can't process the audio. Firefox needs the same sample rate for microphone and speaker. Calls
   * `onFailure` if the system's default speaker fails later. Chromium then stops mixing.
   */
  constructor(
    private readonly microphone: MediaStreamTrack,
    parties: ReadonlyMap<string, MediaStream>,
    onFailure: () => void,
  ) {
    try {
      this.#connect(parties)
    } catch (error) {
      this.close()
      throw error
    }
    this.#context.addEventListener('error', onFailure)
    void this.#context.resume()
  }

  #connect(parties: ReadonlyMap<string, MediaStream>): void {
    const user = this.#context.createMediaStreamSource(new MediaStream([this.microphone]))
    for (const [id, stream] of parties) {
      const nodes = {
        microphone: this.#context.createGain(),
        sent: this.#context.createMediaStreamDestination(),
        mutedPlayer: new Audio(),
      }
      user.connect(nodes.microphone).connect(nodes.sent)
      nodes.mutedPlayer.muted = true
      nodes.mutedPlayer.srcObject = stream
      this.#parties.set(id, nodes)
    }
    for (const [speaker, stream] of parties) {
      const source = this.#context.createMediaStreamSource(stream)
      source.connect(this.#outputNode)
      for (const [listener, { sent }] of this.#parties) if (listener !== speaker) source.connect(sent)
    }
  }

  /** The audio that the user hears. */
  get output(): MediaStream {
    return this.#outputNode.stream
  }

  /** Returns the audio that this party hears. */
  getSentTrack(id: string): MediaStreamTrack | undefined {
    return this.#parties.get(id)?.sent.stream.getAudioTracks()[0]
  }

  setMicrophoneOpen(id: string, isOpen: boolean): void {
    const gain = this.#parties.get(id)?.microphone.gain
    if (gain) gain.value = isOpen ? 1 : 0
  }

  close(): void {
    for (const { mutedPlayer } of this.#parties.values()) mutedPlayer.srcObject = null
    this.microphone.stop()
    void this.#context.close()
  }
}
