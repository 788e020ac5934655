// Sound as a telephone line carries it: 8000 samples a second, each a byte of µ-law, 160 bytes a packet.

export const SAMPLES_A_SECOND = 8000
export const PACKET_SAMPLES = 160
export const PACKET_MS = 20

/** One second of sound or more, repeated for as long as it lasts. */
export type Tone = Buffer

const LOUDNESS = 8000
const HEARD_PACKETS = 15
/** As a share of that loudness: a microphone and its encodings take theirs. */
const AUDIBLE = 0.05
const BIAS = 0x84
const CLIP = 32_635

/** What each of the 256 bytes stands for. */
const SAMPLES = Int16Array.from({ length: 256 }, (_, index) => {
  const byte = ~index & 0xff
  const magnitude = ((((byte & 0x0f) << 3) + BIAS) << ((byte & 0x70) >> 4)) - BIAS
  return byte & 0x80 ? -magnitude : magnitude
})

function encode(sample: number): number {
  const magnitude = Math.min(Math.abs(sample), CLIP) + BIAS
  const exponent = 24 - Math.clz32(magnitude)
  const mantissa = (magnitude >> (exponent + 3)) & 0x0f
  return ~((sample < 0 ? 0x80 : 0) | (exponent << 4) | mantissa) & 0xff
}

/** Frequencies that sound together, then the seconds that they last and those of the pause after them. */
export function createTone(frequencies: number[], seconds = 1, pause = 0): Tone {
  return Buffer.from(
    Array.from({ length: (seconds + pause) * SAMPLES_A_SECOND }, (_, index) => {
      if (index >= seconds * SAMPLES_A_SECOND) return encode(0)
      const waves = frequencies.map(hertz => Math.sin((2 * Math.PI * hertz * index) / SAMPLES_A_SECOND))
      return encode((LOUDNESS * waves.reduce((sum, wave) => sum + wave, 0)) / Math.max(1, waves.length))
    }),
  )
}

/** The packet of a tone that belongs to a moment of the line's clock. */
export function cutTone(tone: Tone, timestamp: number): Buffer {
  const start = (Math.floor(timestamp / PACKET_SAMPLES) * PACKET_SAMPLES) % tone.length
  return tone.subarray(start, start + PACKET_SAMPLES)
}

/** Several voices as one. */
export function mix(packets: Buffer[]): Buffer {
  return Buffer.from(
    Array.from({ length: PACKET_SAMPLES }, (_, index) =>
      encode(packets.reduce((sum, packet) => sum + (SAMPLES[packet[index] ?? 0xff] ?? 0), 0)),
    ),
  )
}

/** Tells what comes out of a phone right now. */
export class Ear {
  private heard: { payload: Buffer; at: number }[] = []

  take(payload: Buffer): void {
    this.heard = [...this.heard, { payload, at: performance.now() }].slice(-HEARD_PACKETS)
  }

  hears(hertz: number): boolean {
    const since = performance.now() - 2 * HEARD_PACKETS * PACKET_MS
    const sound = Buffer.concat(this.heard.filter(({ at }) => at > since).map(({ payload }) => payload))
    return measureLoudness(sound, hertz) > AUDIBLE
  }
}

/** Of one frequency in a piece of sound: 1 is that of the tones made here. */
function measureLoudness(sound: Buffer, hertz: number): number {
  let real = 0
  let imaginary = 0
  sound.forEach((byte, index) => {
    const angle = (2 * Math.PI * hertz * index) / SAMPLES_A_SECOND
    const sample = SAMPLES[byte] ?? 0
    real += sample * Math.cos(angle)
    imaginary += sample * Math.sin(angle)
  })
  return sound.length === 0 ? 0 : (2 * Math.hypot(real, imaginary)) / sound.length / LOUDNESS
}
