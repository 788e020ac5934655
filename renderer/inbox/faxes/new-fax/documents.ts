// The documents of a new fax, in the order in which they are sent.
import { FileSizeLimit } from '@/core/formats/files'

export interface FaxDocument {
  /** The same file may stand there twice. */
  key: string
  file: File
}

let lastKey = 0

export function toDocuments(files: readonly File[]): FaxDocument[] {
  return files.map(file => ({ key: `document ${++lastKey}`, file }))
}

export function measure(documents: readonly FaxDocument[]): number {
  return documents.reduce((total, { file }) => total + file.size, 0)
}

export function isTooLarge({ file }: FaxDocument): boolean {
  return file.size > FileSizeLimit.MAX_FAX
}

/** Those of which an earlier one has the same name and size. */
export function findDuplicates(documents: readonly FaxDocument[]): ReadonlySet<string> {
  const seen = new Set<string>()
  const duplicates = new Set<string>()
  for (const { key, file } of documents) {
    const look = `${file.size} ${file.name}`
    if (seen.has(look)) duplicates.add(key)
    seen.add(look)
  }
  return duplicates
}

/** Nothing where it would leave the list. */
export function moveDocument(
  documents: readonly FaxDocument[],
  from: number,
  to: number,
): FaxDocument[] | undefined {
  const moved = documents[from]
  if (!moved || to < 0 || to >= documents.length) return undefined
  return documents.toSpliced(from, 1).toSpliced(to, 0, moved)
}
