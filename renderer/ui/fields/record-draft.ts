import { useCallback, useMemo, useState } from 'react'
import { flushSync } from 'react-dom'
import { getChangedFields } from '@/core/formats/deep-equal'

/**
 * Stores the unsaved changes to a record. Only the changed fields are stored, so that newer data from the service does
 * not overwrite them, and changes that are made during a save stay unsaved.
 */
export function useRecordDraft<Values extends object>(saved: Values) {
  const [edits, setEdits] = useState<Partial<Values>>({})
  const changes = useMemo(() => getChangedFields(saved, edits), [edits, saved])
  /** Drops the values that equal those in `stored`. Otherwise, they would become changes after a change of the record. */
  const change = useCallback(
    (next: Partial<Values>, stored: Partial<Values> = {}) =>
      setEdits(current => getChangedFields(stored, { ...current, ...next })),
    [],
  )
  /** Discards the changes whose values equal those in `sent`. Without `sent`, discards all changes. */
  const discardChanges = useCallback((sent?: Partial<Values>) => {
    // Callers may open another page right after saving. The router must not ask about the saved changes then.
    flushSync(() => setEdits(current => (sent ? getChangedFields(sent, current) : {})))
  }, [])
  const values: Values = { ...saved, ...changes }
  return {
    values,
    changes,
    hasChanges: Object.keys(changes).length > 0,
    change,
    discardChanges,
  }
}
