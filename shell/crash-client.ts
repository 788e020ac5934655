// The client of the crash-reporting service. Loaded by crash-reports.ts alone, with the first failure.
import {
  addBreadcrumb,
  type Breadcrumb,
  captureException,
  captureMessage,
  initWithoutDefaultIntegrations,
  linkedErrorsIntegration,
  setContext,
  setTags,
} from '@sentry/node'
import { isWorthReporting } from './crash-filter'

export interface CrashReportSettings {
  endpoint: string
  version: string
  channel: string
  partner: string | null
  isDevelopment: boolean
}

export interface ReportDetails {
  tags?: Record<string, string>
  extra?: Record<string, unknown>
  /** What the failure is grouped by; nothing for the usual way. */
  fingerprint?: string[]
  /** How it was caught, if nobody handed it over. */
  mechanism?: string
}

export interface CrashNotes {
  breadcrumbs: Breadcrumb[]
  tags: Record<string, string>
  contexts: Record<string, Record<string, unknown>>
}

/** Says under which names the reports go out. */
export function startClient({
  endpoint,
  version,
  channel,
  partner,
  isDevelopment,
}: CrashReportSettings): string {
  const release = `desktop-app@${version}+prod`
  initWithoutDefaultIntegrations({
    dsn: endpoint,
    release,
    environment: channel,
    debug: isDevelopment,
    attachStacktrace: false,
    enableRuntimeChannelInjection: false,
    integrations: [linkedErrorsIntegration()],
    initialScope: {
      tags: { channel, ...(partner && { partner }) },
      contexts: { app: { version, channel, platform: 'desktop-shell' } },
    },
    beforeSend: event => (isWorthReporting(event) ? event : null),
  })
  return `Crash reporting started: ${release}, ${channel}`
}

export function sendError(error: unknown, { mechanism, ...context }: ReportDetails): void {
  if (mechanism) captureException(error, { mechanism: { type: mechanism, handled: false } })
  else captureException(error, context)
}

export function sendWarning(text: string, details: ReportDetails = {}): void {
  captureMessage(text, { level: 'warning', ...details })
}

/** What was noted since the last report, with the time at which it happened. */
export function takeNotes({ breadcrumbs, tags, contexts }: CrashNotes): void {
  for (const breadcrumb of breadcrumbs) addBreadcrumb(breadcrumb)
  setTags(tags)
  for (const [name, context] of Object.entries(contexts)) setContext(name, context)
}
