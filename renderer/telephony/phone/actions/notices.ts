// What the user is told about calls, besides the list itself.
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, type ProcessUpdatedPayload, ToastDisposition } from '@/core/events/process-updated'
import { announce } from '@/core/page/announcer'
import { getBridge } from '@/core/platform/platform'
import { isCallPopEnabled } from '@/core/settings/call-pop'

type WebPhoneProcess = Extract<ProcessUpdatedPayload, { domain: 'WEBPHONE' }>
type Notice = WebPhoneProcess extends infer Process
  ? Process extends WebPhoneProcess
    ? Omit<Process, 'domain' | 'disposition'>
    : never
  : never

let lastAnnouncement = 0

/** Shown as a toast by whoever shows toasts. */
export function notify(disposition: 'Success' | 'Error', notice: Notice): void {
  EmitterService.emit(PROCESS_UPDATED, {
    ...notice,
    domain: 'WEBPHONE',
    disposition: ToastDisposition[disposition],
  })
}

/** Said aloud by a screen reader, in the window that the user looks at. */
export function say(message: string): void {
  if (isCallPopEnabled() && !document.hasFocus()) {
    const sentAt = Date.now()
    const id = `${sentAt}-${++lastAnnouncement}`
    getBridge()?.sharedVariables.setValue('CallAnnouncement', { id, message, sentAt })
  } else announce(message, 'assertive')
}
