// Reads a document when the user adds it: whether it can be faxed, and how many pages it has.

/** `locked`: a PDF that needs a password. `damaged`: the file is incomplete or the reader can't open it, but the service may. */
type ReadingProblem = 'locked' | 'damaged'

/** What the app finds out about a document when the user adds it to a fax. */
export interface FaxDocumentProperties {
  pageCount: number
  problem?: ReadingProblem
}

const MAX_READING_MS = 15_000
/** Programs may write a few bytes after the end mark, so readers search for it in this part of the file. */
const PDF_END_BYTES = 1024
const CHUNK_BYTES = 1024 * 1024
/** Longer than a page mark, which may be split between two chunks. */
const OVERLAP_BYTES = 64
const PAGE_MARK = /\/Type\s*\/Page[^s]/g

/** Some systems report no MIME type for `.pdf` files. */
export function hasPdfTypeOrName({ name, type }: File): boolean {
  return type.includes('pdf') || /\.pdf$/i.test(name)
}

/** Counts the pages of a PDF, and detects whether it can be opened. Any other document counts as one page. */
export async function inspectFaxDocument(file: File): Promise<FaxDocumentProperties> {
  if (!hasPdfTypeOrName(file)) return { pageCount: 1 }
  // If the script of the PDF reader can't be loaded, the number of pages is estimated.
  const reader = await import('@/ui/pdf/count-pdf-pages').catch(() => undefined)
  if (!reader) return { pageCount: await countPageMarks(file) }
  try {
    const pageCount = await reader.countPdfPages(file, AbortSignal.timeout(MAX_READING_MS))
    // The reader also opens the first part of a file whose transfer was interrupted.
    return (await hasPdfEnd(file)) ? { pageCount } : { pageCount, problem: 'damaged' }
  } catch (error) {
    const problem = reader.isPdfPasswordError(error) ? 'locked' : 'damaged'
    return { pageCount: await countPageMarks(file), problem }
  }
}

async function hasPdfEnd(file: File): Promise<boolean> {
  return (await file.slice(-PDF_END_BYTES).text()).includes('%%EOF')
}

/**
 * Estimates the number of pages by their marks. Marks can be compressed, and a PDF that was changed may contain a page
 * several times.
 */
async function countPageMarks(file: File): Promise<number> {
  const decoder = new TextDecoder('latin1')
  let count = 0
  let rest = ''
  try {
    for (let start = 0; start < file.size; start += CHUNK_BYTES) {
      const text = rest + decoder.decode(await file.slice(start, start + CHUNK_BYTES).arrayBuffer())
      const isLast = start + CHUNK_BYTES >= file.size
      const end = isLast ? text.length : text.length - OVERLAP_BYTES
      for (const { index } of text.matchAll(PAGE_MARK)) if (index < end) count++
      rest = text.slice(end)
    }
  } catch {
    // The file can't be read any more. Sending it reports that.
  }
  return Math.max(1, count)
}
