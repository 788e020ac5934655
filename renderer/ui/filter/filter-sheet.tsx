import type { FormEvent, ReactNode } from 'react'
import { useId } from 'react'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import { ModalDialog } from '../dialog/modal-dialog'
import styles from './filter-sheet.module.css'

interface FilterSheetProps {
  open: boolean
  title: string
  texts: { apply: string; clear: string; cancel: string }
  onApply: () => void
  onClear: () => void
  onClose: () => void
  /** The fields. They should change a copy of the filters, which `onApply` then passes to the list. */
  children: ReactNode
}

/** A panel with the filters of a list, at the side of the window. Each of its three buttons closes it. */
export function FilterSheet({ open, title, texts, onApply, onClear, onClose, children }: FilterSheetProps) {
  const formId = useId()
  const apply = (event: FormEvent) => {
    event.preventDefault()
    // React would also pass the event on to a form around the component that opened the sheet.
    event.stopPropagation()
    onApply()
    onClose()
  }
  const clear = () => {
    onClear()
    onClose()
  }
  return (
    <ModalDialog
      open={open}
      onClose={onClose}
      title={title}
      size="side"
      footer={
        <>
          <VantriButton variant={ButtonVariant.Default_100} className={styles.clear} onClick={clear}>
            {texts.clear}
          </VantriButton>
          <VantriButton variant={ButtonVariant.Default_100} onClick={onClose}>
            {texts.cancel}
          </VantriButton>
          <VantriButton type="submit" form={formId}>
            {texts.apply}
          </VantriButton>
        </>
      }
    >
      <form id={formId} className={styles.fields} noValidate onSubmit={apply}>
        {children}
      </form>
    </ModalDialog>
  )
}
