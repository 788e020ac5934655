import { useCallback, useEffect, useState } from 'react'
import { type BlockerFunction, createPath, useBlocker } from 'react-router'
import { useProtectUnsavedWork } from '@/core/session/unsaved-work'

/**
 * Keeps the changes of a form from being lost. `UnsavedChangesDialog` asks before the router opens another page, the
 * browser asks before it reloads or closes this one, and a dialog closes through `leave`.
 */
export function useUnsavedChangesGuard(hasChanges: boolean) {
  const routerBlocker = useBlocker(
    useCallback(navigation => hasChanges && !onlyRemovesState(navigation), [hasChanges]),
  )
  useProtectUnsavedWork(hasChanges)
  const [pendingLeave, setPendingLeave] = useState<{ action: () => void }>()
  const closeQuestion = (action?: () => void) => {
    setPendingLeave(undefined)
    action?.()
  }
  const blocker = pendingLeave
    ? { state: 'blocked', proceed: () => closeQuestion(pendingLeave.action), reset: () => closeQuestion() }
    : routerBlocker

  const { reset } = blocker
  useEffect(() => {
    // The changes were saved while the question was open.
    if (!hasChanges) reset?.()
  }, [hasChanges, reset])
  return {
    leave: (action: () => void) => (hasChanges ? setPendingLeave({ action }) : action()),
    blocker,
  }
}

/**
 * Returns whether a navigation stays on the page and only removes its state. After the user has agreed to switch to
 * another PBX, this happens while that PBX is loading, and must not ask again.
 */
function onlyRemovesState({ currentLocation, nextLocation }: Parameters<BlockerFunction>[0]): boolean {
  return (
    createPath(currentLocation) === createPath(nextLocation) && currentLocation.state && !nextLocation.state
  )
}
