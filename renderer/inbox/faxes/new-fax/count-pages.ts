// How many pages a document has, without reading all of it into the page at once.
import { captureException } from '@/core/logging/crash-reports'

const CHUNK_BYTES = 1024 * 1024
/** Longer than the words that mark a page, which may stand across two chunks. */
const OVERLAP_BYTES = 64
const PAGE = /\/Type\s*\/Page[^s]/g

export async function countTotalPages(files: readonly File[]): Promise<number> {
  const counts = await Promise.all(files.map(countPages))
  return counts.reduce((total, count) => total + count, 0)
}

/** One for whatever is no PDF, or can't be read. */
export async function countPages(file: File): Promise<number> {
  if (!file.type.includes('pdf')) return 1
  try {
    // Many programs pack the marks away: then the PDF renderer has to open the file.
    return (await countMarks(file)) || (await (await import('@/ui/pdf/count-pdf-pages')).countPdfPages(file))
  } catch (error) {
    captureException(error)
    return 1
  }
}

async function countMarks(file: File): Promise<number> {
  const decoder = new TextDecoder('latin1')
  let count = 0
  let rest = ''
  for (let start = 0; start < file.size; start += CHUNK_BYTES) {
    const text = rest + decoder.decode(await file.slice(start, start + CHUNK_BYTES).arrayBuffer())
    const isLast = start + CHUNK_BYTES >= file.size
    const end = isLast ? text.length : text.length - OVERLAP_BYTES
    for (const { index } of text.matchAll(PAGE)) if (index < end) count++
    rest = text.slice(end)
  }
  return count
}
