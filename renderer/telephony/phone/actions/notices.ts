// What the user is told about calls, besides the list itself.
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, type ProcessUpdatedPayload, ToastDisposition } from '@/core/events/process-updated'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { announce } from '@/core/page/announcer'
import { showErrorToast } from '@/core/page/toasts'
import { getBridge } from '@/core/platform/platform'
import { isCallPopEnabled } from '@/core/settings/call-pop'
import { appI18n } from '@/core/texts/app-i18n'
import type { PhoneCall } from '../../../../bridge/calls'

type WebPhoneProcess = Extract<ProcessUpdatedPayload, { domain: 'WEBPHONE' }>
type Notice = WebPhoneProcess extends infer Process
  ? Process extends WebPhoneProcess
    ? Omit<Process, 'domain' | 'disposition'>
    : never
  : never

let lastAnnouncement = 0

/** How a call is named in messages. */
export function getCallLabel(call: PhoneCall): string {
  return call.name || formatPhoneNumber(call.number)
}

/** Shown as a toast by whoever shows toasts. */
export function notify(disposition: 'Success' | 'Error', notice: Notice): void {
  EmitterService.emit(PROCESS_UPDATED, {
    ...notice,
    domain: 'WEBPHONE',
    disposition: ToastDisposition[disposition],
  })
}

/** Shown here, and where the user looks. */
export function tellFailure(message: string): void {
  showErrorToast({ message })
  sayFailure(message)
}

/** Said aloud by a screen reader in the window that the user looks at; the popup also shows it. */
export function sayFailure(message: string): void {
  if (!announceInPopup(message)) announce(message, 'assertive')
}

/** Sends the message to the popup if that is the window that the user looks at. Returns whether it was sent. */
export function announceInPopup(message: string, isSpokenOnly = false): boolean {
  if (!isCallPopEnabled() || document.hasFocus()) return false
  const sentAt = Date.now()
  const id = `${sentAt}-${++lastAnnouncement}`
  getBridge()?.sharedVariables.setValue('CallAnnouncement', { id, message, sentAt, isSpokenOnly })
  return true
}

/** Nobody was reached at this number. */
export function tellUnreached({ number }: Pick<PhoneCall, 'number'>): void {
  const phoneNumber = formatPhoneNumber(number)
  tellFailure(appI18n.t('newCallModal.failedToEstablishCallTo', { replace: { phoneNumber } }))
}
