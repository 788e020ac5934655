// Detects documents that have changed on disk since the user added them. Browsers can't read such files.
import type { FaxDocument } from './documents'

export class ChangedFaxDocumentsError extends Error {
  constructor(readonly documents: readonly FaxDocument[]) {
    super('Documents have changed since they were added')
  }
}

/** Rejects with a `ChangedFaxDocumentsError` if a document can't be read any more. */
export async function assertFaxDocumentsUnchanged(documents: readonly FaxDocument[]): Promise<void> {
  const canRead = await Promise.all(
    documents.map(({ file }) =>
      file
        .slice(0, 1)
        .arrayBuffer()
        .then(
          () => true,
          () => false,
        ),
    ),
  )
  const changed = documents.filter((_, index) => !canRead[index])
  if (changed.length > 0) throw new ChangedFaxDocumentsError(changed)
}
