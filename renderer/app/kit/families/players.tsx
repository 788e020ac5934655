/*
 * Synthesizes a 90-second WAV tone in the browser and shows the audio player with it in several
 * variants. The tone is made once while the module loads, and the samples that have a recording
 * share its address.
 */
import { useRef } from 'react'
import { VantriButton } from '@/ui/button/vantri-button'
import { AudioPlayer, type AudioPlayerHandle } from '@/ui/player/audio-player'
import type { SamplesByComponent } from '../samples'

const SAMPLES_PER_SECOND = 8_000
const SECONDS = 90
/**
 * Has to stay below `SAMPLES_PER_SECOND`: `createTone` is hoisted, but it reads that constant
 * during this call.
 */
const CALL = createTone(SECONDS)

/** Creates a WAV file with a quiet tone, and returns its address. */
function createTone(seconds: number): string {
  const length = seconds * SAMPLES_PER_SECOND
  const header = new DataView(new ArrayBuffer(44))
  const writeText = (offset: number, text: string) => {
    for (const [index, letter] of [...text].entries()) header.setUint8(offset + index, letter.charCodeAt(0))
  }
  writeText(0, 'RIFF')
  // RIFF counts the bytes after the first 8: 36 of the header plus one per sample, so 720,036
  // here. `true` selects the little-endian order that the format requires.
  header.setUint32(4, 36 + length, true)
  writeText(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  header.setUint16(20, 1, true)
  header.setUint16(22, 1, true)
  header.setUint32(24, SAMPLES_PER_SECOND, true)
  header.setUint32(28, SAMPLES_PER_SECOND, true)
  header.setUint16(32, 1, true)
  header.setUint16(34, 8, true)
  writeText(36, 'data')
  header.setUint32(40, length, true)
  // Unsigned 8-bit samples have their silence at 128, so the tone swings between 120 and 136. A
  // cycle takes 6 × 2π ≈ 37.7 samples, about 212 Hz.
  const tone = Uint8Array.from({ length }, (_, index) => 128 + 8 * Math.sin(index / 6))
  return URL.createObjectURL(new Blob([header, tone], { type: 'audio/wav' }))
}

function ControlledPlayer() {
  const player = useRef<AudioPlayerHandle>(null)
  return (
    <>
      <VantriButton onClick={() => player.current?.play(60_000)}>From 1:00</VantriButton>
      <input aria-label="Note" />
      <AudioPlayer
        ref={player}
        audioUri={CALL}
        variant="recording"
        answerTimestamp={12_000}
        showInlineInfoButton
      />
    </>
  )
}

export const samples: SamplesByComponent = {
  AudioPlayer: {
    driven: <ControlledPlayer />,
    stacked: (
      <AudioPlayer
        disabled
        audioUri={CALL}
        variant="stacked"
        requestedTimestamp={65_500}
        playerTitle="Voicemail Audio"
        transcriptionText="Hello, this is Anna. Please call me back."
      />
    ),
    inline: (
      <AudioPlayer disabled audioUri={CALL} variant="inline" showInfoButton={false} showDownloadButton />
    ),
    'without a recording': <AudioPlayer audioUri={null} />,
    'that cannot be loaded': <AudioPlayer audioUri="/no-such-recording" />,
  },
}
