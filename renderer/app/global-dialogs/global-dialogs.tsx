import { useEffect } from 'react'
import { ConfirmModal } from '@/ui/dialog/confirm-modal'
import { closeAllModals } from '@/ui/dialog/modal-state'
import { SwitchPbxModal } from '../pbx-switching/switch-pbx-modal'
import { CallInProgressModal } from './call-in-progress-modal'
import { NewExtensionSubscriptionModal } from './new-extension-subscription-modal'
import { NewParkingLotModal } from './new-parking-lot-modal'
import { SessionExpiredModal } from './session-expired-modal'

/** The dialogs that any screen can open, each by its key in `ui/dialog/modal-state.ts`. */
export function GlobalDialogs() {
  useEffect(() => closeAllModals, [])
  return (
    <>
      <CallInProgressModal />
      <ConfirmModal />
      <NewParkingLotModal />
      <NewExtensionSubscriptionModal />
      <SwitchPbxModal />
      <SessionExpiredModal />
    </>
  )
}
