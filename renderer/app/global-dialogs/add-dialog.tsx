import { Fragment, type ReactNode, useId, useState } from 'react'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import styles from './add-dialog.module.css'

interface AddDialogProps {
  open: boolean
  title: string
  cancelLabel: string
  saveLabel: string
  onClose: () => void
  /** Renders a form with this id, which the save button submits. The form remounts each time the dialog opens. */
  children: (formId: string) => ReactNode
}

/** A dialog with a form that adds an entry to a list. */
export function AddEntryDialog({ open, title, cancelLabel, saveLabel, onClose, children }: AddDialogProps) {
  const formId = useId()
  // A dialog that is reopened during its closing animation must not show the previous values.
  const [opening, setOpening] = useState({ open, count: 0 })
  if (open !== opening.open) setOpening({ open, count: opening.count + (open ? 1 : 0) })
  return (
    <ModalDialog
      open={open}
      onClose={onClose}
      title={title}
      footer={
        <>
          <VantriButton variant={ButtonVariant.Default_100} onClick={onClose}>
            {cancelLabel}
          </VantriButton>
          <VantriButton type="submit" form={formId}>
            {saveLabel}
          </VantriButton>
        </>
      }
    >
      <Fragment key={opening.count}>{children(formId)}</Fragment>
    </ModalDialog>
  )
}

interface AddFormProps {
  id: string
  onSave: () => void
  children: ReactNode
}

export function AddEntryForm({ id, onSave, children }: AddFormProps) {
  return (
    <form
      id={id}
      className={styles.form}
      onSubmit={event => {
        event.preventDefault()
        onSave()
      }}
    >
      {children}
    </form>
  )
}
