import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, AnalyticsTracker } from '@/core/analytics/tracker'
import type { PasswordResetOutcome } from './reset-outcome'

const tracker = new AnalyticsTracker(AnalyticsNamespace.AUTHENTICATION)

/** Sends the outcome of a step of the password reset to analytics. */
export function trackPasswordReset(
  stage: 'request' | 'validate' | 'confirm',
  outcome: PasswordResetOutcome,
): void {
  if (outcome.kind === 'requested') tracker.track(AuthAnalyticsEvent.PasswordResetRequested)
  if (outcome.kind === 'completed') tracker.track(AuthAnalyticsEvent.PasswordResetCompleted)
  if (outcome.kind === 'failed') {
    const { reasonCode, status } = outcome
    tracker.track(AuthAnalyticsEvent.PasswordResetFailed, { stage, reasonCode, status })
  }
}
