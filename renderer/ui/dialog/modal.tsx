import { ModalDialog, type ModalDialogProps } from './modal-dialog'

/** A dialog in the style of the administration pages. */
export function Modal(properties: Omit<ModalDialogProps, 'appearance'>) {
  return <ModalDialog size="sm" {...properties} appearance="kit" />
}
