import { ModalDialog, type ModalDialogProps } from './modal-dialog'

/** A dialog that nearly fills the window. It has no close button, so the content must have one. */
export function CenteredModal(
  properties: Pick<
    ModalDialogProps,
    'open' | 'onClose' | 'ariaLabel' | 'children' | 'initialFocusEl' | 'finalFocusEl'
  >,
) {
  return <ModalDialog {...properties} size="page" closeButton={false} />
}
