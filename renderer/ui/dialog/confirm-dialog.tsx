import { Dialog } from '@ark-ui/react/dialog'
import type { ReactNode } from 'react'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import styles from './confirm-dialog.module.css'
import { ModalDialog, type ModalDialogProps } from './modal-dialog'

interface ConfirmDialogProps
  extends Pick<ModalDialogProps, 'open' | 'maxWidth' | 'finalFocusEl' | 'onExitComplete'> {
  title: ReactNode
  /** What will happen. A screen reader tells it with the title. */
  message: ReactNode
  /** Controls below the message. */
  children?: ReactNode
  confirmLabel: ReactNode
  confirmDisabled?: boolean
  /** Without one there is nothing to cancel: the dialog only tells. */
  cancelLabel?: ReactNode
  /** Something is lost for good: announced at once, and the first key press cancels. */
  isDestructive?: boolean | undefined
  /** The confirmed step is under way; until it ends nobody can leave. */
  isLoading?: boolean
  /** The dialog stays: whoever opened it closes it. */
  onConfirm: () => void
  onClose: () => void
}

export function ConfirmDialog({
  message,
  children,
  confirmLabel,
  confirmDisabled = false,
  cancelLabel,
  isDestructive = false,
  isLoading = false,
  onConfirm,
  onClose,
  ...dialog
}: ConfirmDialogProps) {
  return (
    <ModalDialog
      {...dialog}
      size="sm"
      role={isDestructive ? 'alertdialog' : 'dialog'}
      closeDisabled={isLoading}
      onClose={onClose}
      footer={
        <>
          {cancelLabel && (
            <VantriButton
              variant={ButtonVariant.Default_100}
              disabled={isLoading}
              onClick={onClose}
              data-autofocus={isDestructive || undefined}
            >
              {cancelLabel}
            </VantriButton>
          )}
          <VantriButton
            variant={isDestructive ? ButtonVariant.Destructive_300 : ButtonVariant.Default_300}
            disabled={confirmDisabled}
            isLoading={isLoading}
            onClick={onConfirm}
            data-no-autofocus={isDestructive || undefined}
          >
            {confirmLabel}
          </VantriButton>
        </>
      }
    >
      <Dialog.Description>{message}</Dialog.Description>
      {children && <div className={styles.more}>{children}</div>}
    </ModalDialog>
  )
}
