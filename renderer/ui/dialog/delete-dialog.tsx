import { type ComponentProps, useRef, useState } from 'react'
import { isNotFoundError } from '@/core/cache/failures'
import { findFocusAfterRowRemoval } from '../list/neighbour-focus'
import { ConfirmDialog } from './confirm-dialog'
import { useLastNonEmpty } from './use-last-shown'

/** A record that the user wants to delete. */
export interface RecordToDelete {
  id: number
  name: string
  /** The button in the record's row that opened the dialog. */
  button: HTMLElement | null
}

interface DeleteDialogProps<Doomed>
  extends Pick<ComponentProps<typeof ConfirmDialog>, 'title' | 'confirmLabel' | 'cancelLabel'> {
  /** The dialog is open while there is a record. */
  record: Doomed | undefined
  describe: (record: Doomed) => string
  /** Renders more content below the message. */
  drawWarning?: (record: Doomed) => ComponentProps<typeof ConfirmDialog>['children']
  /** Deletes the record. Rejects with the error response of the service. */
  remove: (record: Doomed) => Promise<unknown>
  /** Called when the deletion has failed. It has to show the error. */
  onRefused: (failure: unknown) => void
  /** Whether a failed deletion closes the dialog, because trying again would not help. */
  closesWhenRefused?: boolean
  onDeleted?: () => void
  onClose: () => void
}

/** Deletes a record after a confirmation, and moves the focus to the neighbouring row. */
export function DeleteDialog<Doomed extends RecordToDelete>({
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
  const shown = useLastNonEmpty(record)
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
    // If a colleague has deleted the record in the meantime, that counts as success.
    const isRefused = failure !== undefined && !isNotFoundError(failure.reason)
    if (isRefused) onRefused(failure.reason)
    focusTarget.current = isRefused ? undefined : findFocusAfterRowRemoval(record.button)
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
