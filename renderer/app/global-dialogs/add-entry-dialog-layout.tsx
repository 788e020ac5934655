import { Fragment, type ReactNode, useId, useState } from 'react'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import styles from './add-entry-dialog-layout.module.css'

interface AddEntryDialogLayoutProps {
  open: boolean
  title: string
  cancelLabel: string
  saveLabel: string
  onClose: () => void
  /** Renders a form with this id, which the save button submits. The form remounts each time the dialog opens. */
  children: (formId: string) => ReactNode
}

/** The layout of the dialogs that add an entry to a list: a title, a form and its buttons. */
export function AddEntryDialogLayout({
  open,
  title,
  cancelLabel,
  saveLabel,
  onClose,
  children,
}: AddEntryDialogLayoutProps) {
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

interface AddEntryFormLayoutProps {
  id: string
  onSave: () => void
  children: ReactNode
}

export function AddEntryFormLayout({ id, onSave, children }: AddEntryFormLayoutProps) {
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
