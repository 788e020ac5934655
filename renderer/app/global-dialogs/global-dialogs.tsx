import { ConfirmModal } from '@/ui/dialog/confirm-modal'

/** The dialogs that any screen can open, each by its key in `ui/dialog/modal-state.ts`. */
export function GlobalDialogs() {
  return <ConfirmModal />
}
