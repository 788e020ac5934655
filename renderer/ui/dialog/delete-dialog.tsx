import { type ComponentProps, useRef, useState } from 'react'
import { isNotFoundError } from '@/core/cache/failures'
import { findFocusAfterRowRemoval } from '../list/neighbor-focus'
import { ConfirmDialog } from './confirm-dialog'
import { useLastNonEmpty } from './use-last-non-empty'

/** A record that the user wants to delete. */
export interface RecordToDelete {
  id: number
  name: string
  /** The button in the record's row that opened the dialog. */
  button: HTMLElement | null
}

interface DeleteDialogProps<Entry>
  extends Pick<ComponentProps<typeof ConfirmDialog>, 'title' | 'confirmLabel' | 'cancelLabel'> {
  /** The dialog is open while there is a record. */
  record: Entry | undefined
  getMessage: (record: Entry) => string
  /** Renders more content below the message. */
  renderWarning?: (record: Entry) => ComponentProps<typeof ConfirmDialog>['children']
  /** Deletes the record. Rejects with the error response of the service. */
  remove: (record: Entry) => Promise<unknown>
  /** Called when the deletion has failed. It has to show the error. */
  onError: (failure: unknown) => void
  /** Whether a failed deletion closes the dialog, because trying again would not help. */
  closeOnError?: boolean
  onDeleted?: () => void
  onClose: () => void
}

/** Deletes a record after a confirmation, and moves the focus to the neighboring row. */
export function DeleteDialog<Entry extends RecordToDelete>({
  record,
  getMessage,
  renderWarning,
  remove,
  onError,
  closeOnError = false,
  onDeleted,
  onClose,
  ...texts
}: DeleteDialogProps<Entry>) {
  const shownRecord = useLastNonEmpty(record)
  const [isDeleting, setIsDeleting] = useState(false)
  const focusTarget = useRef<HTMLElement>(undefined)

  const confirm = async () => {
    if (!record) return
    setIsDeleting(true)
    const failure = await remove(record).then(
      () => undefined,
      (reason: unknown) => ({ reason }),
    )
    setIsDeleting(false)
    // If a colleague has deleted the record in the meantime, that counts as success.
    const hasFailed = failure !== undefined && !isNotFoundError(failure.reason)
    if (hasFailed) onError(failure.reason)
    focusTarget.current = hasFailed ? undefined : findFocusAfterRowRemoval(record.button)
    if (!hasFailed || closeOnError) onClose()
    if (!hasFailed) onDeleted?.()
  }
  return (
    <ConfirmDialog
      {...texts}
      open={record !== undefined}
      isDestructive
      message={shownRecord && getMessage(shownRecord)}
      isLoading={isDeleting}
      finalFocusEl={() => focusTarget.current ?? null}
      onConfirm={() => void confirm()}
      onClose={onClose}
    >
      {shownRecord && renderWarning?.(shownRecord)}
    </ConfirmDialog>
  )
}
