// Plays the tones of the keypad for the user only. The remote party is sent digits, not these sounds.
const ROWS = [697, 770, 852, 941]
const COLUMNS = [1209, 1336, 1477]
const KEYS = '123456789*0#'
const TONE_SECONDS = 0.2
const VOLUME = 0.01

/** The two frequencies of each key in hertz. */
export const DTMF_FREQUENCIES = new Map(
  [...KEYS].map((key, index) => [key, [ROWS[Math.trunc(index / 3)] ?? 0, COLUMNS[index % 3] ?? 0]]),
)

let output: GainNode | undefined

export function playDtmfTone(key: string): void {
  const frequencies = DTMF_FREQUENCIES.get(key)
  if (!frequencies) return
  output ??= openOutput()
  const { context } = output
  for (const frequency of frequencies) {
    const oscillator = new OscillatorNode(context, { frequency })
    oscillator.connect(output)
    oscillator.start()
    oscillator.stop(context.currentTime + TONE_SECONDS)
  }
}

/**
 * Creates the audio output. Must be called after the first click or key press, since browsers mute audio that was
 * created before the user interacted with the page.
 */
function openOutput(): GainNode {
  const context = new AudioContext()
  const gain = new GainNode(context, { gain: VOLUME })
  gain.connect(context.destination)
  return gain
}
