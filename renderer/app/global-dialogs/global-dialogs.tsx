import { useEffect } from 'react'
import { ConfirmModal } from '@/ui/dialog/confirm-modal'
import { closeAllModals } from '@/ui/dialog/modal-state'
import { CallInProgressModal } from './call-in-progress-modal'
import { DialogOnDemand } from './dialog-on-demand'
import { SessionExpiredModal } from './session-expired-modal'

/**
 * The dialogs that any screen can open by their key in `ui/dialog/modal-state.ts`. Short questions and messages are
 * part of the main script. The others are loaded when they first open.
 */
export function GlobalDialogs() {
  useEffect(() => closeAllModals, [])
  return (
    <>
      <CallInProgressModal />
      <ConfirmModal />
      <SessionExpiredModal />
      <DialogOnDemand
        modalKey="callModal"
        load={async () => (await import('@/phone/new-call-modal')).NewCallModal}
      />
      <DialogOnDemand
        modalKey="messagingModal"
        load={async () => (await import('@/inbox/texts/new-text-modal')).NewTextModal}
      />
      <DialogOnDemand
        modalKey="faxModal"
        load={async () => (await import('@/inbox/faxes/new-fax-modal')).NewFaxModal}
      />
      <DialogOnDemand
        modalKey="parkingModal"
        load={async () => (await import('./new-parking-lot-modal')).NewParkingLotModal}
      />
      <DialogOnDemand
        modalKey="speedDialModal"
        load={async () => (await import('./new-speed-dial-modal')).NewSpeedDialModal}
      />
      <DialogOnDemand
        modalKey="extensionModal"
        load={async () => (await import('./new-extension-subscription-modal')).NewExtensionSubscriptionModal}
      />
      <DialogOnDemand
        modalKey="moveFaxModal"
        load={async () => (await import('@/inbox/faxes/move-fax-modal')).MoveFaxModal}
      />
      <DialogOnDemand
        modalKey="messagingMarkAllReadModal"
        load={async () => (await import('@/inbox/texts/mark-all-read-modal')).MarkAllReadModal}
      />
      <DialogOnDemand
        modalKey="previewModal"
        load={async () => (await import('@/inbox/texts/image-preview-modal')).ImagePreviewModal}
      />
      <DialogOnDemand
        modalKey="feedbackModal"
        load={async () => (await import('@/phone/feedback-reasons-modal')).FeedbackReasonsModal}
      />
      <DialogOnDemand
        modalKey="changelogModal"
        load={async () => (await import('./changelog-modal')).ChangelogModal}
      />
      <DialogOnDemand
        modalKey="switchPbxModal"
        load={async () => (await import('../pbx-switching/switch-pbx-modal')).SwitchPbxModal}
      />
    </>
  )
}
