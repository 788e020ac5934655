// Messages about calls for the user.
import { announce } from '@/core/announcements/announcer'
import { showErrorToast } from '@/core/announcements/toasts'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, type ProcessUpdatedPayload, ToastDisposition } from '@/core/events/process-updated'
import { formatPhoneNumber, isEmergencyNumber } from '@/core/formats/phone-numbers'
import { getShellBridge } from '@/core/platform/platform'
import { isCallPopupEnabled } from '@/core/settings/call-popup'
import { appI18n } from '@/core/texts/app-i18n'
import type { PhoneCall } from '../../../../bridge/calls'

type WebPhoneProcess = Extract<ProcessUpdatedPayload, { domain: 'WEBPHONE' }>
type Notice = WebPhoneProcess extends infer Process
  ? Process extends WebPhoneProcess
    ? Omit<Process, 'domain' | 'disposition'>
    : never
  : never

let lastAnnouncement = 0

/** Returns the name of a call for messages. */
export function getCallLabel(call: PhoneCall): string {
  return call.name || formatPhoneNumber(call.number)
}

/** Emits an event that the component for toasts shows as a toast. */
export function emitCallToastEvent(disposition: 'Success' | 'Error', notice: Notice): void {
  EmitterService.emit(PROCESS_UPDATED, {
    ...notice,
    domain: 'WEBPHONE',
    disposition: ToastDisposition[disposition],
  })
}

/** Shows an error in this window, and announces it in the window that the user is looking at. */
export function showCallError(message: string, description?: string): void {
  showErrorToast({ message, description })
  announceCallErrorWithoutToast([message, description].filter(Boolean).join(' '))
}

/** Announces an error to screen readers in the window that the user is looking at. The popup also shows it. */
export function announceCallErrorWithoutToast(message: string): void {
  if (!tryAnnounceInPopup(message)) announce(message, 'assertive')
}

/** Sends the message to the popup if that is the window that the user looks at. Returns whether it was sent. */
export function tryAnnounceInPopup(message: string, isSpokenOnly = false): boolean {
  if (!isCallPopupEnabled() || document.hasFocus()) return false
  const sentAt = Date.now()
  const id = `${sentAt}-${++lastAnnouncement}`
  getShellBridge()?.sharedVariables.setValue('CallAnnouncement', { id, message, sentAt, isSpokenOnly })
  return true
}

/** Shows that a call to this number has failed. */
export function showCallFailedError({ number }: Pick<PhoneCall, 'number'>): void {
  const phoneNumber = formatPhoneNumber(number)
  showCallError(
    appI18n.t('newCallModal.failedToEstablishCallTo', { replace: { phoneNumber } }),
    getEmergencyAdvice(number),
  )
}

/** Returns what to do after a failed call to an emergency number. Returns undefined for other numbers. */
export function getEmergencyAdvice(number: string): string | undefined {
  if (!isEmergencyNumber(number)) return undefined
  return appI18n.t('newCallModal.dialDirectly', { replace: { number: formatPhoneNumber(number) } })
}
