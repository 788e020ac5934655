import { openPdf } from './viewer/pdf-document'

/** Opens the file as the viewer does: for those that don't tell by their bytes. */
export async function countPdfPages(file: Blob): Promise<number> {
  const reading = new AbortController()
  try {
    return (await openPdf(file, reading.signal)).pageCount
  } finally {
    reading.abort()
  }
}
