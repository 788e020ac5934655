import { useEffect, useState } from 'react'
import type { FaxDocument } from './documents'
import type { FaxDocumentProperties } from './inspect-document'

/** A problem of a document. A `damaged` document can still be sent, but none with another problem. */
export type FaxDocumentProblem = NonNullable<FaxDocumentProperties['problem']> | 'changed'

export type FaxProblemsByDocument = ReadonlyMap<string, FaxDocumentProblem | undefined>

/**
 * Returns the problem of each document that has been read, by the document's key. `markChanged` adds documents whose
 * file has changed.
 */
export function useFaxDocumentProblems(documents: readonly FaxDocument[]) {
  const [problems, setProblems] = useState<FaxProblemsByDocument>(new Map())
  useEffect(() => {
    for (const { key, readResult } of documents) {
      void readResult.then(({ problem }) =>
        setProblems(current => (current.has(key) ? current : new Map(current).set(key, problem))),
      )
    }
  }, [documents])
  const markChanged = (changed: readonly FaxDocument[]) =>
    setProblems(current => new Map([...current, ...changed.map(({ key }) => [key, 'changed'] as const)]))
  return { problems, markChanged }
}

/** Returns whether the document has been read and no problem prevents sending it. Damaged documents can be sent. */
export function canSendFaxDocument({ key }: FaxDocument, problems: FaxProblemsByDocument): boolean {
  const problem = problems.get(key)
  return problems.has(key) && (problem === undefined || problem === 'damaged')
}
