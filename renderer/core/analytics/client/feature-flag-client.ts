// The analytics client, which also loads the feature flags. Because of its size, `analytics-session.ts` loads it only
// after a user has signed in. The built file has the name of this one: ad blockers block names that contain "analytics".
import {
  AnalyticsExtensions,
  FeatureFlagsExtensions,
  SessionReplayExtensions,
} from 'posthog-js/dist/extension-bundles'
import { type CaptureResult, type PostHog, posthog } from 'posthog-js/dist/module.slim.no-external'
import 'posthog-js/dist/posthog-recorder'
import 'posthog-js/dist/web-vitals'
import {
  redactPrivateDomAttribute,
  redactUrlSecrets,
  redactUrlSecretsInObject,
} from '../../logging/private-data'

export type AnalyticsClient = PostHog
export type OutgoingAnalyticsEvent = CaptureResult

interface ClientSettings {
  projectKey: string
  ingestHost: string
  /** The host for feature flags, if it isn't `ingestHost`. */
  flagHost: string | undefined
  /** Functions that change each event before it is sent, or return null to drop it. */
  filters: ((event: OutgoingAnalyticsEvent | null) => OutgoingAnalyticsEvent | null)[]
}

declare global {
  interface Window {
    posthog?: AnalyticsClient
  }
}

export function startAnalyticsClient({
  projectKey,
  ingestHost,
  flagHost,
  filters,
}: ClientSettings): AnalyticsClient {
  const { featureFlags } = FeatureFlagsExtensions
  const { sessionRecording } = SessionReplayExtensions
  const { webVitalsAutocapture } = AnalyticsExtensions
  posthog.init(projectKey, {
    api_host: ingestHost,
    flags_api_host: flagHost ?? null,
    person_profiles: 'identified_only',
    autocapture: false,
    capture_pageview: true,
    // The window itself never scrolls, and reading the properties forces a layout whenever a list scrolls.
    disable_scroll_properties: true,
    capture_performance: {
      web_vitals: true,
      web_vitals_allowed_metrics: ['LCP', 'CLS', 'FCP', 'INP'],
      network_timing: false,
    },
    // Messages in the console may contain texts of patients.
    enable_recording_console_log: false,
    session_recording: {
      maskAllInputs: true,
      maskTextSelector: '*',
      maskAttributeFn: redactPrivateDomAttribute,
      // The client also calls this for the URL of each recorded page.
      maskCapturedNetworkRequestFn: request => ({ ...request, name: redactUrlSecrets(request.name) }),
    },
    before_send: [...filters, redactEventSecrets],
    __extensionClasses: { featureFlags, sessionRecording, webVitalsAutocapture },
  })
  redactFirstUrl(posthog)
  window.posthog = posthog
  return posthog
}

/** Removes secrets from an event. Session recordings are skipped: they are large and have their own filters. */
function redactEventSecrets(event: OutgoingAnalyticsEvent | null): OutgoingAnalyticsEvent | null {
  if (!event || event.event === '$snapshot') return event
  const { timestamp, ...content } = event
  return { ...redactUrlSecretsInObject(content), ...(timestamp && { timestamp }) }
}

/** Removes secrets from the stored URL of the first visit. Feature flag requests contain it, and bypass the filters. */
function redactFirstUrl({ persistence }: AnalyticsClient): void {
  const key = '$initial_person_info'
  const firstVisit = persistence?.props[key] ?? { r: document.referrer || '$direct', u: location.href }
  persistence?.register({ [key]: redactUrlSecretsInObject(firstVisit) })
}
