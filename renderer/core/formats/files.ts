// Allowed types and sizes of attachments, and functions that read and format them.

export const FileSizeLimit = {
  MAX_FAX: 25 * 1024 * 1024,
  /** For each attachment of a text message. */
  MAX_MMS: 1024 * 1024,
  BytesOfMega: 1024 * 1024,
  BytesOfKilo: 1024,
} as const

/** Attachment types of text messages with their file extensions, in the format of file pickers. */
export const MmsAcceptedMimeTypes = {
  'audio/3gpp': ['.3gp'],
  'audio/amr': ['.amr'],
  'audio/mp4': ['.mp4'],
  'audio/mp3': ['.mp3'],
  'audio/mpeg': ['.mp3'],
  'audio/wav': ['.wav'],
  'image/png': ['.png'],
  'image/jpg': ['.jpg'],
  'image/jpeg': ['.jpeg', '.jpg'],
  'video/3gpp': ['.3gp'],
  'video/mp4': ['.mp4'],
}

/** Attachments of these types are displayed before they are sent. Of others, only the file name is shown. */
export const PreviewableImageMimeTypes: readonly string[] = [
  'image/bmp',
  'image/gif',
  'image/jpeg',
  'image/png',
]

/** File types that can be faxed with their file extensions, in the format of file pickers. */
export const FaxAcceptedMimeTypes = {
  'image/png': ['.png'],
  'image/gif': ['.gif'],
  'image/jpeg': ['.jpeg', '.jpg'],
  'image/bmp': ['.bmp'],
  'image/tiff': ['.tiff'],
  'application/pdf': ['.pdf'],
  'application/msword': ['.doc'],
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document': ['.docx'],
  'application/vnd.oasis.opendocument.text': ['.odt'],
  'text/rtf': ['.rtf'],
  'text/plain': ['.txt'],
  'application/rtf': ['.rtf'],
  'text/csv': ['.csv'],
}

/** Returns `900 B`, `1.5 KB` or `25 MB`. */
export function formatFileSize(bytes: number): string {
  const { BytesOfKilo, BytesOfMega } = FileSizeLimit
  const round = (size: number) => String(Math.round(size * 10) / 10)
  if (bytes < BytesOfKilo) return `${bytes} B`
  return bytes < BytesOfMega ? `${round(bytes / BytesOfKilo)} KB` : `${round(bytes / BytesOfMega)} MB`
}

export async function readFileAsDataUrl(file: Blob | null | undefined): Promise<string | null> {
  if (!file) return null
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}
