// Telephone audio: 8000 samples per second in µ-law, one byte each, in packets of 160 bytes.

export const SAMPLES_A_SECOND = 8000
export const PACKET_SAMPLES = 160
export const PACKET_MS = 20

/** Audio of at least one second, which is repeated. */
export type ToneAudio = Buffer

const LOUDNESS = 8000
const HEARD_PACKETS = 15
/**
 * The minimum loudness of a recognized tone, relative to `LOUDNESS`. Other sounds also contain a little of its frequency,
 * such as the beeps of the browser's fake microphone.
 */
const MIN_RELATIVE_LOUDNESS = 0.2
const BIAS = 0x84
const CLIP = 32_635

/** The sample for each byte in µ-law. */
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

/** Creates a tone of these frequencies in hertz, followed by a pause. The lengths of both are in seconds. */
export function createTone(frequencies: number[], seconds = 1, pause = 0): ToneAudio {
  return Buffer.from(
    Array.from({ length: (seconds + pause) * SAMPLES_A_SECOND }, (_, index) => {
      if (index >= seconds * SAMPLES_A_SECOND) return encode(0)
      const waves = frequencies.map(hertz => Math.sin((2 * Math.PI * hertz * index) / SAMPLES_A_SECOND))
      return encode((LOUDNESS * waves.reduce((sum, wave) => sum + wave, 0)) / Math.max(1, waves.length))
    }),
  )
}

/** Returns the packet of a tone for this timestamp, which is in samples. */
export function getTonePacket(tone: ToneAudio, timestamp: number): Buffer {
  const start = (Math.floor(timestamp / PACKET_SAMPLES) * PACKET_SAMPLES) % tone.length
  return tone.subarray(start, start + PACKET_SAMPLES)
}

/** Mixes several packets into one. */
export function mixPackets(packets: Buffer[]): Buffer {
  return Buffer.from(
    Array.from({ length: PACKET_SAMPLES }, (_, index) =>
      encode(packets.reduce((sum, packet) => sum + (SAMPLES[packet[index] ?? 0xff] ?? 0), 0)),
    ),
  )
}

/** Recognizes tones in received audio. */
export class ToneDetector {
  private receivedPackets: { payload: Buffer; at: number }[] = []

  addPacket(payload: Buffer): void {
    this.receivedPackets = [...this.receivedPackets, { payload, at: performance.now() }].slice(-HEARD_PACKETS)
  }

  hears(hertz: number): boolean {
    const since = performance.now() - 2 * HEARD_PACKETS * PACKET_MS
    const sound = Buffer.concat(
      this.receivedPackets.filter(({ at }) => at > since).map(({ payload }) => payload),
    )
    return measureLoudness(sound, hertz) > MIN_RELATIVE_LOUDNESS
  }
}

/** Returns the loudness of one frequency in the audio, relative to the tones of `createTone`. */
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
