// An operation has ended or moved on. The emitter tells what happened; whoever shows toasts finds the words.
import type { EventType } from './event-bus'

export const ToastDisposition = {
  Success: 'green.solid',
  Error: 'red.solid',
  Loading: 'loading',
  Info: 'info',
  Warning: 'warning',
} as const
export type ToastDisposition = (typeof ToastDisposition)[keyof typeof ToastDisposition]

export const ToastDomain = {
  GENERAL: 'GENERAL',
  FAX: 'FAX',
  CONTACTS: 'CONTACTS',
  WEBPHONE: 'WEBPHONE',
  VOICEMAIL: 'VOICEMAIL',
} as const
export type ToastDomain = (typeof ToastDomain)[keyof typeof ToastDomain]

export const GeneralToastOperation = {
  CopyLinkToClipboard: 'copyLinkToClipboard',
  GeneralCopyToClipboard: 'copyToClipboard',
  SwitchedExtension: 'switchedExtension',
  SwitchedPbx: 'switchedPbx',
} as const

export const FaxToastOperation = { Send: 'send', Delete: 'delete' } as const

export const ContactsToastOperation = {
  ContactNumberCopiedToClipboard: 'contactNumberCopiedToClipboard',
} as const

export const WebphoneToastOperation = {
  CallDeclined: 'call_declined',
  CallEnded: 'call_ended',
  CallHeld: 'call_held',
  CallParked: 'call_parked',
  CallTargetUndialable: 'call_target_undialable',
  CallTransferred: 'call_transferred',
  CallUnavailable: 'call_unavailable',
} as const

export const VoicemailToastOperation = {
  MoveVoicemail: 'moveVoicemail',
  DeleteVoicemail: 'deleteVoicemail',
  MarkAsUnread: 'markAsUnread',
} as const

type ValueOf<Table> = Table[keyof Table]

interface Process<Domain extends ToastDomain, Operation, Context = undefined> {
  disposition: ToastDisposition
  domain: Domain
  operation: Operation
  /** The names that the words need. */
  context?: Context
  /** Shown below the title where the operation allows it. */
  message?: string
}

export type ProcessUpdatedPayload =
  | Process<'GENERAL', ValueOf<typeof GeneralToastOperation>>
  | Process<'FAX', ValueOf<typeof FaxToastOperation>>
  | Process<'CONTACTS', ValueOf<typeof ContactsToastOperation>>
  | Process<'WEBPHONE', 'call_declined' | 'call_ended' | 'call_held', string>
  | Process<'WEBPHONE', 'call_parked', { callName: string; parkingLotName: string }>
  | Process<'WEBPHONE', 'call_target_undialable', { target: string }>
  | Process<'WEBPHONE', 'call_transferred', { callName: string; transferToName: string }>
  | Process<'WEBPHONE', 'call_unavailable'>
  | Process<
      'VOICEMAIL',
      ValueOf<typeof VoicemailToastOperation>,
      { voicemailId: number; newExtensionId: number; markAsUnread: boolean }
    >

export const PROCESS_UPDATED: EventType<ProcessUpdatedPayload> = 'PROCESS_UPDATED'
