import { isInOpenPopup } from '@/core/keyboard/key-target'
import { isUsableDuringDialogs } from './usable-during-dialogs'

const OPEN_DIALOG = ':is([role="dialog"], [role="alertdialog"])[data-state="open"]'
const OPENED_POPUP =
  ':is([role="combobox"], [aria-haspopup], input)[aria-expanded="true"]:not([data-inline] *)'

/**
 * Keeps a dialog open on Escape while a list or menu in it is open, as the key closes only the innermost element. Also
 * ignores Escape in elements beside the dialog, such as call cards.
 */
export function keepDialogOpenForMenu(event: KeyboardEvent): void {
  if (isUsableDuringDialogs(event.target)) event.preventDefault()
  const containingDialog = event.target instanceof Element ? event.target.closest(OPEN_DIALOG) : null
  // A list with the focus can be rendered outside of its dialog. It then belongs to the last dialog.
  const dialog = containingDialog ?? [...document.querySelectorAll(OPEN_DIALOG)].at(-1)
  if (isInOpenPopup(event) || dialog?.querySelector(OPENED_POPUP)) event.preventDefault()
}
