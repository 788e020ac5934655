import { useCallback, useMemo, useState } from 'react'
import { flushSync } from 'react-dom'
import { getChangedFields } from '@/core/formats/deep-equal'

/**
 * A form over a record. It keeps only what somebody has changed, so that a newer answer of the service never undoes
 * what was typed, and what was typed during a save stays unsaved.
 */
export function useDraft<Values extends object>(saved: Values) {
  const [typed, setTyped] = useState<Partial<Values>>({})
  const changes = useMemo(() => getChangedFields(saved, typed), [typed, saved])
  const change = useCallback((next: Partial<Values>) => setTyped(current => ({ ...current, ...next })), [])
  /** Drops the changes that still have the value that was saved; without one, all of them. */
  const forget = useCallback((sent?: Partial<Values>) => {
    // At once: whoever saves may lead away in the same breath, and is not to be asked about what is saved.
    flushSync(() => setTyped(current => (sent ? getChangedFields(sent, current) : {})))
  }, [])
  const values: Values = { ...saved, ...changes }
  return { values, changes, hasChanges: Object.keys(changes).length > 0, change, forget }
}
