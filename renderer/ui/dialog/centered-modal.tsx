import { ModalDialog, type ModalDialogProps } from './modal-dialog'

/** Nearly fills the window with what otherwise stands beside the page; the content brings its own way out. */
export function CenteredModal(
  properties: Pick<
    ModalDialogProps,
    'open' | 'onClose' | 'ariaLabel' | 'children' | 'initialFocusEl' | 'finalFocusEl'
  >,
) {
  return <ModalDialog {...properties} size="page" closeButton={false} />
}
