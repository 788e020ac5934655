import { useEffect, useState } from 'react'
import { useBlocker } from 'react-router'
import { useUnsavedWork } from '@/core/page/unsaved-work'

/**
 * For a form: nothing that was typed is lost without a question, which `UnsavedChangesDialog` asks. The router's ways
 * are watched by themselves; a dialog closes through `leave`.
 */
export function useLeaveQuestion(hasChanges: boolean) {
  const blocked = useBlocker(hasChanges)
  useUnsavedWork(hasChanges)
  const [waiting, setWaiting] = useState<{ act: () => void }>()
  const settle = (act?: () => void) => {
    setWaiting(undefined)
    act?.()
  }
  const blocker = waiting
    ? { state: 'blocked', proceed: () => settle(waiting.act), reset: () => settle() }
    : blocked

  const { reset } = blocker
  useEffect(() => {
    // Saved while the question stood: there is nothing left to ask.
    if (!hasChanges) reset?.()
  }, [hasChanges, reset])
  return { leave: (act: () => void) => (hasChanges ? setWaiting({ act }) : act()), blocker }
}
