// Reports errors of the shell. The client is large, so it is loaded with the first report.
import type { CrashContext, CrashReportSettings, ReportDetails } from './crash-client'
import { logToMainPage } from './log'

type Client = typeof import('./crash-client')

let settings: CrashReportSettings | undefined
let client: Promise<Client> | undefined

export function startCrashReports(newSettings: CrashReportSettings): void {
  if (!newSettings.endpoint) return
  settings = newSettings
  // This event only observes the error. Node.js handles it as it would without this listener.
  process.on('uncaughtExceptionMonitor', error =>
    reportException(error, { mechanism: 'onuncaughtexception' }),
  )
}

export function reportException(error: unknown, details: ReportDetails = {}): void {
  withClient(({ sendError }) => sendError(error, details))
}

export function reportWarning(text: string, details: ReportDetails = {}): void {
  withClient(({ sendWarning }) => sendWarning(text, details))
}

const MAX_BREADCRUMBS = 50
/** Data that the next report passes to the client. Recording it is no reason to load the client. */
const pendingContext: CrashContext = { breadcrumbs: [], tags: {}, contexts: {} }

/** Records a step that may help to explain a later error. */
export function addBreadcrumb(category: string, message: string, data: Record<string, unknown> = {}): void {
  pendingContext.breadcrumbs.push({ category, message, data, level: 'info', timestamp: Date.now() / 1000 })
  if (pendingContext.breadcrumbs.length > MAX_BREADCRUMBS) pendingContext.breadcrumbs.shift()
}

/** Adds tags and contexts to all later reports. */
export function addReportContext({ tags = {}, contexts = {} }: Partial<CrashContext>): void {
  Object.assign(pendingContext.tags, tags)
  Object.assign(pendingContext.contexts, contexts)
}

/** Reports an unhandled rejection, or logs it if crash reporting is off. */
export function reportUnhandledRejection(reason: unknown): void {
  if (settings) reportException(reason, { mechanism: 'onunhandledrejection' })
  else console.error('Unhandled rejection:', reason)
}

async function withClient(callback: (client: Client) => void): Promise<void> {
  if (!settings) return
  try {
    client ??= loadClient(settings)
    const loaded = await client
    loaded.addContext(pendingContext)
    pendingContext.breadcrumbs.length = 0
    callback(loaded)
  } catch (error) {
    logToMainPage(`Crash reporting failed: ${error}`)
  }
}

async function loadClient(clientSettings: CrashReportSettings): Promise<Client> {
  const loaded = await import('./crash-client')
  logToMainPage(loaded.startClient(clientSettings))
  return loaded
}
