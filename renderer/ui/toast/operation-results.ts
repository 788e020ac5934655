import { showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, type ProcessUpdatedPayload, ToastDisposition } from '@/core/events/process-updated'
import { appI18n } from '@/core/texts/app-i18n'

/** Translation keys of the messages for success and for failure. Some operations have only one of them. */
const MESSAGES = {
  change: [null, 'common.genericError'],
  copyLinkToClipboard: ['global.toast.copyLinkSuccess', 'callDetails.toast.linkCopyFailed'],
  copyToClipboard: ['global.toast.copySuccess', 'global.toast.copyError'],
  switchedExtension: ['global.toast.extensionSwitched'],
  switchedPbx: ['global.toast.pbxChanged'],
  send: ['faxPage.toast.sendSuccess', 'faxPage.toast.sendError'],
  delete: ['faxPage.toast.deleteSuccess', 'faxPage.toast.deleteError'],
  contactNumberCopiedToClipboard: [
    'contactsPage.toast.copyNumberSuccess',
    'contactsPage.toast.copyNumberError',
  ],
  call_declined: [null, 'call.toast.callDeclined'],
  call_ended: [null, 'call.toast.callEnded'],
  call_held: ['call.toast.callHeld'],
  call_parked: ['call.toast.callParked', 'call.toast.callParkFailed'],
  call_target_undialable: [null, 'call.toast.callTargetUndialable'],
  call_transferred: ['call.toast.callTransferred', 'call.toast.callTransferFailed'],
  call_unavailable: [null, 'call.toast.callUnavailable'],
  moveVoicemail: ['voicemail.move.success', 'voicemail.move.error'],
  moveVoicemailAsUnread: ['voicemail.move.successMarkAsUnread', 'voicemail.move.error'],
  deleteVoicemail: ['global.toast.deleteSuccess', 'global.toast.deleteError'],
  markAsUnread: ['global.toast.markUnreadSuccess', 'global.toast.markUnreadError'],
} as const satisfies Record<
  ProcessUpdatedPayload['operation'] | 'moveVoicemailAsUnread',
  readonly (string | null)[]
>

/** Shows a toast when an operation succeeds or fails, wherever it started. Returns the function that unsubscribes. */
export function watchOperationResults(): () => void {
  return EmitterService.subscribe({ eventType: PROCESS_UPDATED, callback: showResultToast })
}

function showResultToast(process: ProcessUpdatedPayload): void {
  const { disposition, context, message: description } = process
  const [success, failure] = getMessages(process)
  // i18next uses a top-level `context` to select another text, so the values are passed in `replace`.
  const values = { replace: typeof context === 'string' ? { context } : context }
  if (disposition === ToastDisposition.Success && success) {
    showSuccessToast({ message: appI18n.t(success, values), description })
  } else if (disposition === ToastDisposition.Error && failure) {
    showErrorToast({ message: appI18n.t(failure, values), description })
  }
}

function getMessages(process: ProcessUpdatedPayload) {
  return process.operation === 'moveVoicemail' && process.context?.markAsUnread
    ? MESSAGES.moveVoicemailAsUnread
    : MESSAGES[process.operation]
}
