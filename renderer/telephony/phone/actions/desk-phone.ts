// Starts calls on the desk phone. The service first rings the user's own phones, and then calls the number.
import { getDefaultStore } from 'jotai'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { isValidE164Number, toE164PhoneNumber } from '@/core/formats/phone-numbers'
import { setSpanOutcome, TracedFlow, traceFlow } from '@/core/logging/crash-reports'
import { getApiFamilies } from '@/core/session/use-api'
import { createUserLogger } from '@/core/session/use-logger'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import { showCallFailedError } from './messages'

const logger = createUserLogger('ClickToCall')
const readSession = () => getDefaultStore().get(userSessionDataAtom)

/**
 * Resolves to false if the call can't be started. `canShowError` returns whether the calling component is still
 * visible. If not, this function shows the error itself, because the user is waiting for the phone to ring.
 */
export async function startDeskPhoneCall(number: string, canShowError: () => boolean): Promise<boolean> {
  const userId = readSession().sessionUser?.id
  const failureReason = await requestCall(number)
  if (!failureReason) return true
  logger.warn(failureReason)
  // A user who has signed in since then must not see the error.
  if (!canShowError() && readSession().sessionUser?.id === userId) showCallFailedError({ number })
  return false
}

/** Requests the call. Resolves to the reason, for the log, if it fails. */
async function requestCall(number: string): Promise<string | undefined> {
  const { currentUserExtension, pbxExtensions } = readSession()
  // Only users of the web phone have selected a line.
  const extensionId = (currentUserExtension ?? pbxExtensions?.[0])?.id
  if (!extensionId) return 'No extension id provided.'
  const phoneNumber = toE164PhoneNumber(number)
  if (!phoneNumber || !isValidE164Number(phoneNumber)) return 'Invalid phone number.'
  const autoAnswer = getDefaultStore().get(appSettingsAtom).clickToCall.shouldAutoAnswer
  const startedAt = Date.now()
  const response = await traceFlow(
    TracedFlow.ClickToDial,
    async span => {
      const response = await getApiFamilies().calls.postClickToCall(extensionId, phoneNumber, autoAnswer)
      setSpanOutcome(span, response.ok)
      return response
    },
    { autoAnswer },
  )
  const durationMs = Date.now() - startedAt
  if (response.ok) {
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.ClickToDialSucceeded, { durationMs })
    return undefined
  }
  telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.ClickToDialFailed, {
    durationMs,
    reasonCode: response.problem,
    status: response.status,
  })
  return 'Failed to initiate click to call.'
}
