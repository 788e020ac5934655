import { isInOpenPopup } from '@/core/page/key-target'
import { isBesideDialogs } from './beside-dialogs'

const OPEN_DIALOG = ':is([role="dialog"], [role="alertdialog"])[data-state="open"]'
const OPENED_POPUP =
  ':is([role="combobox"], [aria-haspopup], input)[aria-expanded="true"]:not([data-inline] *)'

/** Escape closes the innermost thing only: a dialog stays while a list or menu of its own is open. */
export function leaveEscapeToPopup(event: KeyboardEvent): void {
  if (isBesideDialogs(event.target)) event.preventDefault()
  const around = event.target instanceof Element ? event.target.closest(OPEN_DIALOG) : null
  // A list that stands outside of its dialog has the focus there: the last dialog is the one it belongs to.
  const dialog = around ?? [...document.querySelectorAll(OPEN_DIALOG)].at(-1)
  if (isInOpenPopup(event) || dialog?.querySelector(OPENED_POPUP)) event.preventDefault()
}
