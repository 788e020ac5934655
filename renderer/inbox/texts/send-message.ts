// All texts are sent from here, so that each is traced and its duration is tracked.
import { MessagingAnalyticsEvent } from '@/core/analytics/messaging-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import type { ApiResponse } from '@/core/http/api-response'
import { setSpanOutcome, TracedFlow, traceFlow } from '@/core/logging/crash-reports'
import type { ApiFamilies } from '@/core/service/api-families'
import type { TextMessage } from '@/core/service/messaging'

interface OutgoingMessage {
  threadId: number
  body?: string
  file?: File
}

export function sendMessage(
  messaging: ApiFamilies['messaging'],
  message: OutgoingMessage,
): Promise<ApiResponse<TextMessage>> {
  const hasAttachment = message.file !== undefined
  const send = async (span: Parameters<typeof setSpanOutcome>[0]) => {
    const startedAt = Date.now()
    const response = await messaging.postMessage(message)
    setSpanOutcome(span, response.ok)
    const fields = { durationMs: Date.now() - startedAt, hasAttachment }
    if (response.ok) {
      telemetry.track(AnalyticsNamespace.MESSAGING, MessagingAnalyticsEvent.MessageSent, fields)
    } else {
      const { problem: reasonCode, status } = response
      telemetry.track(AnalyticsNamespace.MESSAGING, MessagingAnalyticsEvent.MessageSendFailed, {
        ...fields,
        reasonCode,
        status,
      })
    }
    return response
  }
  return traceFlow(TracedFlow.MessageSend, send, { hasAttachment })
}
