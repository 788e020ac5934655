// A simulated microphone for a page, and a check of the sound from its speaker. Playwright sends the source code of
// both functions to the page, so they cannot use anything outside of themselves.

declare global {
  interface Window {
    /** The frequency of the microphone's tone, in hertz. */
    voice: number
  }
}

export function installMockMicrophone(): void {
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
}

/** Returns whether the call audio contains a tone of this frequency, now or before the time is up. */
export async function hearsTone([hertz, timeoutMs]: readonly [number, number]): Promise<boolean> {
  const fftSize = 4096
  const audibleDb = -60
  const context = new AudioContext()
  const findSound = () => {
    const element = document.getElementById('callAudio')
    const stream = element instanceof HTMLAudioElement ? element.srcObject : null
    return stream instanceof MediaStream && stream.getAudioTracks().length > 0 ? stream : undefined
  }
  const measure = (analyser: AnalyserNode) => {
    const levels = new Float32Array(analyser.frequencyBinCount)
    analyser.getFloatFrequencyData(levels)
    const bin = Math.round((hertz * fftSize) / context.sampleRate)
    return Math.max(...levels.slice(bin - 1, bin + 2))
  }
  const deadline = performance.now() + timeoutMs
  let playing: MediaStream | undefined
  let analyser: AnalyserNode | undefined
  let startedAt = 0
  try {
    while (performance.now() < deadline) {
      const stream = findSound()
      if (stream !== playing) {
        playing = stream
        startedAt = performance.now()
        analyser = stream && new AnalyserNode(context, { fftSize, smoothingTimeConstant: 0 })
        if (stream && analyser) context.createMediaStreamSource(stream).connect(analyser)
      }
      // The analyser needs a full buffer to tell frequencies apart.
      const isFilled = performance.now() - startedAt > (fftSize / context.sampleRate) * 1000
      if (analyser && isFilled && measure(analyser) > audibleDb) return true
      await new Promise(resolve => setTimeout(resolve, 10))
    }
    return false
  } finally {
    await context.close()
  }
}
