// The analytics client itself. It is heavy: only `analytics-session.ts` loads it, once somebody is signed in.
import {
  AnalyticsExtensions,
  FeatureFlagsExtensions,
  SessionReplayExtensions,
} from 'posthog-js/dist/extension-bundles'
import { type CaptureResult, type PostHog, posthog } from 'posthog-js/dist/module.slim.no-external'
import 'posthog-js/dist/posthog-recorder'
import 'posthog-js/dist/web-vitals'

export type AnalyticsClient = PostHog
export type OutgoingEvent = CaptureResult

interface ClientSettings {
  projectKey: string
  ingestHost: string
  /** Where the flags are asked for, if not there. */
  flagHost: string | undefined
  /** Every event passes through these; nothing is sent of one that comes out as null. */
  filters: ((event: OutgoingEvent | null) => OutgoingEvent | null)[]
}

declare global {
  interface Window {
    posthog?: AnalyticsClient
  }
}

export function startClient({ projectKey, ingestHost, flagHost, filters }: ClientSettings): AnalyticsClient {
  const { featureFlags } = FeatureFlagsExtensions
  const { sessionRecording } = SessionReplayExtensions
  const { webVitalsAutocapture } = AnalyticsExtensions
  posthog.init(projectKey, {
    api_host: ingestHost,
    flags_api_host: flagHost ?? null,
    person_profiles: 'identified_only',
    autocapture: false,
    capture_pageview: true,
    capture_performance: {
      web_vitals: true,
      web_vitals_allowed_metrics: ['LCP', 'CLS', 'FCP', 'INP'],
      network_timing: false,
    },
    session_recording: { maskAllInputs: true, maskTextSelector: '*' },
    before_send: filters,
    __extensionClasses: { featureFlags, sessionRecording, webVitalsAutocapture },
  })
  window.posthog = posthog
  return posthog
}
