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

/** Deletes a record after a confirmation, and moves the focus to the neighbouring row. */
export function DeleteDialog<Entry extends RecordToDelete>({
  record,
  getMessage,
  renderWarning,
  remove,
  onError,
  closeOnError = false,
  onDeleted,
  onClose,
  ...words
}: DeleteDialogProps<Entry>) {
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
    if (isRefused) onError(failure.reason)
    focusTarget.current = isRefused ? undefined : findFocusAfterRowRemoval(record.button)
    if (!isRefused || closeOnError) onClose()
    if (!isRefused) onDeleted?.()
  }
  return (
    <ConfirmDialog
      {...words}
      open={record !== undefined}
      isDestructive
      message={shown && getMessage(shown)}
      isLoading={isUnderWay}
      finalFocusEl={() => focusTarget.current ?? null}
      onConfirm={() => void confirm()}
      onClose={onClose}
    >
      {shown && renderWarning?.(shown)}
    </ConfirmDialog>
  )
}
