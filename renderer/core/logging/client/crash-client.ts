// The crash reporting client. Because of its size, `crash-reports.ts` loads it only when the page is idle.
import {
  browserApiErrorsIntegration,
  browserSessionIntegration,
  browserTracingIntegration,
  extraErrorDataIntegration,
  init,
  replayIntegration,
  setContext,
  setTags,
  startInactiveSpan,
  startNewTrace,
  startSpan,
} from '@sentry/react'
import { isProductionEnvironment } from '../../platform/environment'
import { PRIVATE_ATTRIBUTE_NAMES, redactUrlSecretsInObject } from '../private-data'
import { scrubReplayEvent, scrubUiBreadcrumb } from './breadcrumb-scrub'
import {
  getTracePropagationTargets,
  isBotUserAgent,
  shouldIgnoreError,
  TRACED_FLOW_OP,
  traceSampler,
} from './crash-filters'

export { addBreadcrumb, captureException, setContext, setUser, startSpan } from '@sentry/react'

interface ClientSettings {
  dsn: string
  release: string
  environment: string | undefined
  hasReplay: boolean
  tags: Record<string, string>
  /** The platform, version and edition of the app. */
  app: Record<string, string>
}

type Attributes = Record<string, string | number | boolean>

export function startCrashReportClient({
  dsn,
  release,
  environment,
  hasReplay,
  tags,
  app,
}: ClientSettings): void {
  init({
    dsn,
    release,
    ...(environment && { environment }),
    integrations: defaults => [
      // Messages in the console may contain texts of patients. The logger adds breadcrumbs itself.
      ...defaults.filter(({ name }) => name !== 'Console'),
      browserTracingIntegration(),
      browserSessionIntegration({ lifecycle: 'route' }),
      browserApiErrorsIntegration({ eventTarget: false }),
      extraErrorDataIntegration({ depth: 9, captureErrorCause: false }),
      ...(hasReplay
        ? [
            replayIntegration({
              maskAllText: true,
              maskAttributes: PRIVATE_ATTRIBUTE_NAMES,
              // The security policy of our pages blocks the URL of the compression worker.
              useCompression: false,
              beforeAddRecordingEvent: scrubReplayEvent,
            }),
          ]
        : []),
    ],
    normalizeDepth: 10,
    traceLifecycle: 'static',
    tracesSampler: traceSampler,
    tracePropagationTargets: getTracePropagationTargets(),
    propagateTraceparent: true,
    replaysSessionSampleRate: 0,
    replaysOnErrorSampleRate: isProductionEnvironment() ? 0.01 : 0,
    // URLs and bodies of requests contain names of patients.
    dataCollection: {
      userInfo: false,
      cookies: false,
      httpHeaders: false,
      httpBodies: [],
      urlQueryParams: false,
    },
    beforeBreadcrumb: scrubUiBreadcrumb,
    beforeSend: event => {
      const text = event.exception?.values?.[0]?.value ?? ''
      return isBotUserAgent(navigator.userAgent) || shouldIgnoreError(text) ? null : redactEvent(event)
    },
    beforeSendTransaction: redactEvent,
  })
  setTags(tags)
  setContext('app', app)
}

/** Removes secrets from an event. The client's own metadata isn't sent and may not be serializable. */
function redactEvent<Event extends { sdkProcessingMetadata?: object }>(event: Event): Event {
  const { sdkProcessingMetadata, ...content } = event
  return Object.assign(event, redactUrlSecretsInObject(content))
}

export function traceFlow<Result>(
  name: string,
  callback: (span: ReturnType<typeof startInactiveSpan>) => Result,
  attributes: Attributes = {},
): Result {
  return startNewTrace(() =>
    startSpan({ name, op: TRACED_FLOW_OP, forceTransaction: true, attributes }, callback),
  )
}

export function startFlowSpan(name: string, attributes: Attributes = {}) {
  return startNewTrace(() =>
    startInactiveSpan({ name, op: TRACED_FLOW_OP, forceTransaction: true, attributes }),
  )
}
