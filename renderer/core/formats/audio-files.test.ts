import { expect, it } from 'vitest'
import { isAudioFile, renameForUpload } from './audio-files'

it.each([
  ['Song.MP3', '', true, 'mp3'],
  ['track', 'audio/mpeg', true, 'mp3'],
  ['greeting.of.monday.wav', 'audio/x-wav', true, 'wav'],
  ['.ogg', '', false, undefined],
  ['notes.txt', 'text/plain', false, 'txt'],
])('%s of the type "%s"', (name, type, isTaken, extension) => {
  const file = new File(['sound'], name, { type, lastModified: 7 })
  expect(isAudioFile(file)).toBe(isTaken)
  const sent = renameForUpload(file)
  expect(sent.name).toMatch(extension ? new RegExp(`^[\\da-f-]{36}\\.${extension}$`) : /^[\da-f-]{36}$/)
  expect([sent.type, sent.size, sent.lastModified]).toEqual([type, 5, 7])
})
