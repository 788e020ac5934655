import { useEffect, useState } from 'react'
import { useBlocker } from 'react-router'
import { useReportUnsavedWork } from '@/core/page/unsaved-work'
import { isReloadingAfterSignOut } from '@/core/session/reload-after-sign-out'

/**
 * Keeps the changes of a form from being lost. `UnsavedChangesDialog` asks before the router opens another page, the
 * browser asks before it reloads or closes this one, and a dialog closes through `leave`.
 */
export function useUnsavedChangesGuard(hasChanges: boolean) {
  const blocked = useBlocker(hasChanges)
  useReportUnsavedWork(hasChanges)
  useEffect(() => {
    if (!hasChanges) return
    const askBeforeUnload = (event: BeforeUnloadEvent) => {
      if (!isReloadingAfterSignOut()) event.preventDefault()
    }
    window.addEventListener('beforeunload', askBeforeUnload)
    return () => window.removeEventListener('beforeunload', askBeforeUnload)
  }, [hasChanges])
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
    // The changes were saved while the question was open.
    if (!hasChanges) reset?.()
  }, [hasChanges, reset])
  return { leave: (act: () => void) => (hasChanges ? setWaiting({ act }) : act()), blocker }
}
