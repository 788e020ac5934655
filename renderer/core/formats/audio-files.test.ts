/*
 * Runs the upload checks on small in-memory files. The first table covers acceptance by type or
 * extension together with the renamed copy, the second the look at the leading bytes.
 */
import { expect, it } from 'vitest'
import { hasWavOrMp3Content, isWavOrMp3File, toRandomlyNamedFile } from './audio-files'

// `.ogg` gets a bare UUID: an extension needs a character other than a dot before its dot, and the
// empty type maps to none.
it.each([
  ['Song.MP3', '', true, 'mp3'],
  ['track', 'audio/mpeg', true, 'mp3'],
  ['greeting.of.monday.wav', 'audio/x-wav', true, 'wav'],
  ['.ogg', '', false, undefined],
  ['notes.txt', 'text/plain', false, 'txt'],
])('%s of the type "%s"', (name, type, isAccepted, extension) => {
  const file = new File(['sound'], name, { type, lastModified: 7 })
  expect(isWavOrMp3File(file)).toBe(isAccepted)
  const renamedFile = toRandomlyNamedFile(file)
  expect(renamedFile.name).toMatch(
    extension ? new RegExp(`^[\\da-f-]{36}\\.${extension}$`) : /^[\da-f-]{36}$/,
  )
  expect([renamedFile.type, renamedFile.size, renamedFile.lastModified]).toEqual([type, 5, 7])
})

// Characters below 0x80 become one byte each in a `File`, so strings suffice for the RIFF cases.
// 0xff would become two bytes, hence the `Uint8Array`.
it.each([
  ['a WAV file', 'RIFF\x24\0\0\0WAVEfmt ', true],
  ['an MP3 file with a title', 'ID3\x04', true],
  ['an MP3 file without one', new Uint8Array([0xff, 0xfb, 0x90]), true],
  ['an empty file', '', false],
  ['a text file with an audio extension', 'Hello', false],
  ['an image in the same container format', 'RIFF\x24\0\0\0WEBPVP8 ', false],
])('checks the first bytes of %s', async (_what, content, isAudio) => {
  expect(await hasWavOrMp3Content(new File([content], 'song.mp3'))).toBe(isAudio)
})
