// The sounds that an administrator hands in: music for those who wait, greetings, announcements.

export const MOST_AUDIO_BYTES = 25 * 1024 * 1024

const AUDIO_TYPES = ['audio/wav', 'audio/x-wav', 'audio/mpeg', 'audio/mp3']

/** Either is enough: not every system knows the type of such a file. */
export function isAudioFile({ name, type }: File): boolean {
  return AUDIO_TYPES.includes(type) || /\.(wav|mp3)$/i.test(name)
}

/**
 * Checks whether a file begins like a WAV or MP3 file. A browser can't tell: it lacks some codecs of telephones.
 */
export async function hasAudioContent(file: File): Promise<boolean> {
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

/** The service keeps files under the names that they come with: no two may have the same. */
export function renameForUpload(file: File): File {
  const { name, type, lastModified } = file
  const extension = /[^.]\.([a-z\d]{1,8})$/i.exec(name)?.[1] ?? EXTENSIONS.get(type.toLowerCase())
  const newName = extension ? `${crypto.randomUUID()}.${extension.toLowerCase()}` : crypto.randomUUID()
  return new File([file], newName, { type, lastModified })
}
