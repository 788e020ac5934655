import { Dialog } from '@ark-ui/react/dialog'
import type { ReactNode } from 'react'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import styles from './confirm-dialog.module.css'
import { ModalDialog, type ModalDialogProps } from './modal-dialog'

interface ConfirmDialogProps
  extends Pick<ModalDialogProps, 'open' | 'maxWidth' | 'finalFocusEl' | 'onExitComplete'> {
  title: ReactNode
  /** Describes what will happen. Screen readers read it together with the title. */
  message: ReactNode
  /** Controls below the message. */
  children?: ReactNode
  confirmLabel: ReactNode
  confirmDisabled?: boolean
  /** Without it, the dialog has no cancel button, for example if it only informs the user. */
  cancelLabel?: ReactNode
  /** For actions that cannot be undone. The dialog becomes an `alertdialog` with the focus on the cancel button. */
  isDestructive?: boolean | undefined
  /** Whether the confirmed action is pending. The user cannot close the dialog until the action ends. */
  isLoading?: boolean
  /** Does not close the dialog. The caller does that by setting `open` to false. */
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
