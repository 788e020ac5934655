/*
 * Carries the bytes of a picture from a file or buffer to whoever asks for them as PNG or as a
 * data URL. The bytes are passed on undecoded, and zero bytes count as an empty image.
 */
import { readFileSync } from 'node:fs'
import type { NativeImage } from 'electron'

type Image = Pick<NativeImage, 'isEmpty' | 'toPNG' | 'toDataURL'>

/** A picture that is handed on, never drawn. */
export function createImage(content: Buffer = Buffer.alloc(0)): Image {
  return {
    isEmpty: () => content.length === 0,
    toPNG: () => content,
    toDataURL: () => `data:image/png;base64,${content.toString('base64')}`,
  }
}

export const nativeImage = {
  createEmpty: () => createImage(),
  createFromPath: (path: string) => createImage(readFileSync(path)),
  createFromBuffer: (content: Buffer) => createImage(content),
}
