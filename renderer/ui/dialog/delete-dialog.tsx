import { type ComponentProps, useRef, useState } from 'react'
import { isGone } from '@/core/cache/failures'
import { findFocusAfterRowOf } from '../list/neighbour-focus'
import { ConfirmDialog } from './confirm-dialog'
import { useLastShown } from './use-last-shown'

/** A record that somebody wants to delete. */
export interface DoomedRecord {
  id: number
  name: string
  /** In the row that will go. */
  button: HTMLElement | null
}

interface DeleteDialogProps<Doomed>
  extends Pick<ComponentProps<typeof ConfirmDialog>, 'title' | 'confirmLabel' | 'cancelLabel'> {
  /** The question stands while there is one. */
  record: Doomed | undefined
  describe: (record: Doomed) => string
  /** More about it, below the question. */
  drawWarning?: (record: Doomed) => ComponentProps<typeof ConfirmDialog>['children']
  /** Rejects with the service's answer. */
  remove: (record: Doomed) => Promise<unknown>
  /** Has to tell it. */
  onRefused: (failure: unknown) => void
  /** Whether another try would be no use. */
  closesWhenRefused?: boolean
  onDeleted?: () => void
  onClose: () => void
}

/** Asks before a record goes, and hands the focus on to its neighbour. */
export function DeleteDialog<Doomed extends DoomedRecord>({
  record,
  describe,
  drawWarning,
  remove,
  onRefused,
  closesWhenRefused = false,
  onDeleted,
  onClose,
  ...words
}: DeleteDialogProps<Doomed>) {
  const shown = useLastShown(record)
  const [isUnderWay, setIsUnderWay] = useState(false)
  const focusTarget = useRef<HTMLElement>(undefined)

  const confirm = async () => {
    if (!record) return
    setIsUnderWay(true)
    const failure = await remove(record).then(
      () => undefined,
      (reason: unknown) => ({ reason }),
    )
    setIsUnderWay(false)
    // Somebody else may have been faster.
    const isRefused = failure !== undefined && !isGone(failure.reason)
    if (isRefused) onRefused(failure.reason)
    focusTarget.current = isRefused ? undefined : findFocusAfterRowOf(record.button)
    if (!isRefused || closesWhenRefused) onClose()
    if (!isRefused) onDeleted?.()
  }
  return (
    <ConfirmDialog
      {...words}
      open={record !== undefined}
      isDestructive
      message={shown && describe(shown)}
      isLoading={isUnderWay}
      finalFocusEl={() => focusTarget.current ?? null}
      onConfirm={() => void confirm()}
      onClose={onClose}
    >
      {shown && drawWarning?.(shown)}
    </ConfirmDialog>
  )
}
