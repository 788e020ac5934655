// The client of the crash reporting service. `crash-reports.ts` loads this file with the first report.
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
  /** The service groups reports with the same fingerprint. If it is missing, the service chooses the groups. */
  fingerprint?: string[]
  /** How the error was caught, if the code didn't report it explicitly. */
  mechanism?: string
}

export interface CrashContext {
  breadcrumbs: Breadcrumb[]
  tags: Record<string, string>
  contexts: Record<string, Record<string, unknown>>
}

/** Starts the client and returns a log line with the release and the channel of the reports. */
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

/** Adds what was recorded since the last report. Breadcrumbs keep the time at which they were recorded. */
export function addContext({ breadcrumbs, tags, contexts }: CrashContext): void {
  for (const breadcrumb of breadcrumbs) addBreadcrumb(breadcrumb)
  setTags(tags)
  for (const [name, context] of Object.entries(contexts)) setContext(name, context)
}
