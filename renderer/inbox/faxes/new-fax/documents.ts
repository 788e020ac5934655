// The documents of a new fax, in the order in which they are sent.
import { FileSizeLimit } from '@/core/formats/files'
import { type FaxDocumentProperties, inspectFaxDocument } from './inspect-document'

export interface FaxDocument {
  /** Identifies the document, since the same file may be added twice. */
  key: string
  file: File
  readResult: Promise<FaxDocumentProperties>
}

const collator = new Intl.Collator(undefined, { numeric: true })
let lastKey = 0

/**
 * Creates the documents for files that were added together. Sorts them by name, since browsers return the files of a
 * folder in any order. Starts to read them, one after the other to save memory.
 */
export function createFaxDocuments(files: readonly File[]): FaxDocument[] {
  let previous: Promise<unknown> = Promise.resolve()
  return files
    .toSorted((one, other) => collator.compare(getPath(one), getPath(other)))
    .map(file => {
      const readResult = previous.then(() => inspectFaxDocument(file))
      previous = readResult
      return { key: `document ${++lastKey}`, file, readResult }
    })
}

/**
 * The drop zone adds the path within a dropped folder, which keeps the files of each sub-folder together. It begins with
 * `/` if a file was dropped, and with `./` if the user picked it in the file dialog.
 */
function getPath(file: File & { path?: string }): string {
  return file.path?.replace(/^\.?\//, '') ?? file.name
}

export async function countFaxPages(documents: readonly FaxDocument[]): Promise<number> {
  const readings = await Promise.all(documents.map(({ readResult }) => readResult))
  return readings.reduce((total, { pageCount }) => total + pageCount, 0)
}

export function getFaxDocumentsSize(documents: readonly FaxDocument[]): number {
  return documents.reduce((total, { file }) => total + file.size, 0)
}

export function isFaxDocumentTooLarge({ file }: FaxDocument): boolean {
  return file.size > FileSizeLimit.MAX_FAX
}

/**
 * Returns the keys of the documents that have the same path and size as an earlier one. The sub-folders of a dropped
 * folder may contain different files with the same name.
 */
export function findDuplicateFaxDocumentKeys(documents: readonly FaxDocument[]): ReadonlySet<string> {
  const seen = new Set<string>()
  const duplicates = new Set<string>()
  for (const { key, file } of documents) {
    const identity = `${file.size} ${getPath(file)}`
    if (seen.has(identity)) duplicates.add(key)
    seen.add(identity)
  }
  return duplicates
}

/** Returns undefined if the document would leave the list. */
export function moveFaxDocument(
  documents: readonly FaxDocument[],
  from: number,
  to: number,
): FaxDocument[] | undefined {
  const moved = documents[from]
  if (!moved || to < 0 || to >= documents.length) return undefined
  return documents.toSpliced(from, 1).toSpliced(to, 0, moved)
}
