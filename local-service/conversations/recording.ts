import type { TranscriptSpeaker, TranscriptTurn } from '@/core/service/call-transcripts'
import { createTone, SAMPLES_A_SECOND } from '../pbx/tones'

/** The frequency of each speaker's tone in hertz. */
export const SPEAKER_TONE_HERTZ: Record<TranscriptSpeaker, number> = { AGENT: 440, CUSTOMER: 660 }

const MU_LAW = 7
const HEADER_BYTES = 44

/** Creates a WAV file with a tone for each turn, and silence between. The duration is in milliseconds. */
export function createRecording(turns: TranscriptTurn[], duration: number): Buffer {
  const voices = {
    AGENT: createTone([SPEAKER_TONE_HERTZ.AGENT]),
    CUSTOMER: createTone([SPEAKER_TONE_HERTZ.CUSTOMER]),
  }
  const sound = Buffer.alloc(toSamples(duration), createTone([0]).subarray(0, 1))
  for (const { ParticipantRole, BeginOffsetMillis, EndOffsetMillis } of turns) {
    sound.fill(voices[ParticipantRole], toSamples(BeginOffsetMillis), toSamples(EndOffsetMillis))
  }
  return Buffer.concat([createHeader(sound.length), sound])
}

function toSamples(milliseconds: number): number {
  return Math.floor((milliseconds * SAMPLES_A_SECOND) / 1000)
}

function createHeader(length: number): Buffer {
  const header = Buffer.alloc(HEADER_BYTES)
  header.write('RIFF', 0)
  header.writeUInt32LE(HEADER_BYTES - 8 + length, 4)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(MU_LAW, 20)
  header.writeUInt16LE(1, 22)
  header.writeUInt32LE(SAMPLES_A_SECOND, 24)
  header.writeUInt32LE(SAMPLES_A_SECOND, 28)
  header.writeUInt16LE(1, 32)
  header.writeUInt16LE(8, 34)
  header.write('data', 36)
  header.writeUInt32LE(length, 40)
  return header
}
