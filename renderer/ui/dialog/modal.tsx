import { ModalDialog, type ModalDialogProps } from './modal-dialog'

/** The dialog as the administration pages wear it. */
export function Modal(properties: Omit<ModalDialogProps, 'look'>) {
  return <ModalDialog size="sm" {...properties} look="kit" />
}
