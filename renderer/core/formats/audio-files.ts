// Checks of audio files that administrators upload: hold music, greetings and announcements.

export const MAX_AUDIO_BYTES = 25 * 1024 * 1024

const AUDIO_TYPES = ['audio/wav', 'audio/x-wav', 'audio/mpeg', 'audio/mp3']

/** Checks the type or, because not every operating system sets the type, the extension of a file. */
export function isWavOrMp3File({ name, type }: File): boolean {
  return AUDIO_TYPES.includes(type) || /\.(wav|mp3)$/i.test(name)
}

/**
 * Checks whether a file starts like a WAV or MP3 file. Playing it would be no test, because browsers lack some codecs
 * that phones use.
 */
export async function hasWavOrMp3Content(file: File): Promise<boolean> {
  const bytes = new Uint8Array(await file.slice(0, 12).arrayBuffer())
  const text = String.fromCharCode(...bytes)
  const isMp3Frame = bytes[0] === 0xff && ((bytes[1] ?? 0) & 0xe0) === 0xe0
  return (text.startsWith('RIFF') && text.endsWith('WAVE')) || text.startsWith('ID3') || isMp3Frame
}

const EXTENSIONS = new Map([
  ['audio/wav', 'wav'],
  ['audio/x-wav', 'wav'],
  ['audio/wave', 'wav'],
  ['audio/mpeg', 'mp3'],
  ['audio/mp3', 'mp3'],
  ['audio/ogg', 'ogg'],
])

/** Returns a copy of the file with a random name, because the service stores files under their original names. */
export function toRandomlyNamedFile(file: File): File {
  const { name, type, lastModified } = file
  const extension = /[^.]\.([a-z\d]{1,8})$/i.exec(name)?.[1] ?? EXTENSIONS.get(type.toLowerCase())
  const newName = extension ? `${crypto.randomUUID()}.${extension.toLowerCase()}` : crypto.randomUUID()
  return new File([file], newName, { type, lastModified })
}
