// The analytics client itself. It is heavy: only `analytics-session.ts` loads it, once somebody is signed in.
import {
  AnalyticsExtensions,
  FeatureFlagsExtensions,
  SessionReplayExtensions,
} from 'posthog-js/dist/extension-bundles'
import { type CaptureResult, type PostHog, posthog } from 'posthog-js/dist/module.slim.no-external'
import 'posthog-js/dist/posthog-recorder'
import 'posthog-js/dist/web-vitals'
import { hidePrivateAttribute, hideSecrets, hideSecretsIn } from '../../logging/private-data'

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
    // The window itself never scrolls, and to look has the page laid out anew at each scroll of a list.
    disable_scroll_properties: true,
    capture_performance: {
      web_vitals: true,
      web_vitals_allowed_metrics: ['LCP', 'CLS', 'FCP', 'INP'],
      network_timing: false,
    },
    // The console shows what patients write.
    enable_recording_console_log: false,
    session_recording: {
      maskAllInputs: true,
      maskTextSelector: '*',
      maskAttributeFn: hidePrivateAttribute,
      // It is asked for the address of each recorded page as well.
      maskCapturedNetworkRequestFn: request => ({ ...request, name: hideSecrets(request.name) }),
    },
    before_send: [...filters, hideSecretsOfEvent],
    __extensionClasses: { featureFlags, sessionRecording, webVitalsAutocapture },
  })
  hideFirstAddress(posthog)
  window.posthog = posthog
  return posthog
}

/** A recording has its own filters, and is large. */
function hideSecretsOfEvent(event: OutgoingEvent | null): OutgoingEvent | null {
  if (!event || event.event === '$snapshot') return event
  const { timestamp, ...content } = event
  return { ...hideSecretsIn(content), ...(timestamp && { timestamp }) }
}

/** Where somebody was first seen is also told whenever the flags are asked for, which no filter sees. */
function hideFirstAddress({ persistence }: AnalyticsClient): void {
  const key = '$initial_person_info'
  const first = persistence?.props[key] ?? { r: document.referrer || '$direct', u: location.href }
  persistence?.register({ [key]: hideSecretsIn(first) })
}
