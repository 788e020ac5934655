import { ModalDialog, type ModalDialogProps } from './modal-dialog'

/** A dialog with the look of the administration pages. */
export function Modal(properties: Omit<ModalDialogProps, 'appearance'>) {
  return <ModalDialog size="sm" {...properties} appearance="kit" />
}
