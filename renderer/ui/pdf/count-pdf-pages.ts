import { openPdf } from './viewer/pdf-document'

/** Returns the number of pages of a PDF. Rejects if the viewer couldn't open it, or if the signal aborts first. */
export async function countPdfPages(file: Blob, signal: AbortSignal): Promise<number> {
  const controller = new AbortController()
  const abortion = new Promise<never>((_, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason), { once: true })
  })
  try {
    return (await Promise.race([openPdf(file, controller.signal), abortion])).pageCount
  } finally {
    controller.abort()
  }
}

/** Returns whether a PDF wasn't opened because it needs a password. */
export function isPdfPasswordError(error: unknown): boolean {
  return error instanceof Error && error.name === 'PasswordException'
}
