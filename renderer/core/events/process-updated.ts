// The event for the result or progress of an operation. The toast component subscribes to it and provides the texts.
import type { TypedEventName } from './event-bus'

export const ToastDisposition = {
  Success: 'green.solid',
  Error: 'red.solid',
  Loading: 'loading',
  Info: 'info',
  Warning: 'warning',
} as const
export type ToastDisposition = (typeof ToastDisposition)[keyof typeof ToastDisposition]

interface ProcessUpdate<Domain, Operation, Context = undefined> {
  disposition: ToastDisposition
  domain: Domain
  operation: Operation
  /** Values that the text of the toast contains. */
  context?: Context
  /** Shown below the title. */
  message?: string
}

export type ProcessUpdatedPayload =
  | ProcessUpdate<
      'GENERAL',
      'change' | 'copyLinkToClipboard' | 'copyToClipboard' | 'switchedExtension' | 'switchedPbx'
    >
  | ProcessUpdate<'FAX', 'send' | 'delete'>
  | ProcessUpdate<'CONTACTS', 'contactNumberCopiedToClipboard'>
  | ProcessUpdate<'WEBPHONE', 'call_declined' | 'call_ended' | 'call_held', string>
  | ProcessUpdate<'WEBPHONE', 'call_parked', { callName: string; parkingLotName: string }>
  | ProcessUpdate<'WEBPHONE', 'call_target_undialable', { target: string }>
  | ProcessUpdate<'WEBPHONE', 'call_transferred', { callName: string; transferToName: string }>
  | ProcessUpdate<'WEBPHONE', 'call_unavailable'>
  | ProcessUpdate<
      'VOICEMAIL',
      'moveVoicemail' | 'deleteVoicemail' | 'markAsUnread',
      { voicemailId: number; newExtensionId: number; markAsUnread: boolean }
    >

export const PROCESS_UPDATED: TypedEventName<ProcessUpdatedPayload> = 'PROCESS_UPDATED'
