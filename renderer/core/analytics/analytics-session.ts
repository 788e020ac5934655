// Tells product analytics who works here, on which PBX and with which release. The client is loaded for the
// first of them, once the page has nothing better to do.
import { getSessionId } from '../logging/crash-reports'
import { Logger } from '../logging/logger'
import { deployment } from '../platform/deployment'
import { ApiEnvironment, getApiEnvironment } from '../platform/environment'
import { whenIdle } from '../platform/idle'
import { getAppName, getBridge } from '../platform/platform'
import { isTelemetryDisabled } from '../platform/shell-answers'
import { readLocalStorageValue, writeLocalStorageValue } from '../storage/local-storage'
import { asObject } from '../storage/stored-shapes'
import { sendWaitingEvents, setEventCapture } from './captured-events'
import type { AnalyticsClient, OutgoingEvent } from './client/analytics-client'
import { FeatureFlag, setFlagSource } from './feature-flags'

interface AnalyticsContext {
  pbx: {
    id: number
    uuid?: string
    name?: string
    company_id?: number
    company_uuid?: string
    company_country?: string | null
    partner?: { key?: string | null } | null
  }
  sessionUser?: { id?: string | number; first_name?: string; last_name?: string; email?: string } | undefined
  /** The release channel of the desktop app; "web" in a browser. */
  channel: string
  appVersion: string
  /** The edition's partner key; empty for the standard edition. */
  partner: string
  buildChannel: string
  releaseLine: string | undefined
}

/** Whom the client was last told about, over page loads. */
interface IdentifyState {
  userId: string
  payloadKey: string
}

const IDENTIFY_STATE_KEY = 'vantri_ph_identify_state'
const KEY_PREFIX = 'phc_'
const UNKNOWN_CHANNEL = 'Unknown Channel Name'
const UNKNOWN_VERSION = 'Unknown App Version'
/** Tells the flag service what this release can show of update news. */
const RELEASE_UI_CONTRACT = 2

const logger = new Logger('Analytics')
let latest: AnalyticsContext | undefined
let isStarting = false
let client: AnalyticsClient | undefined
/** What the flags were last asked for with. */
let flagEnvironment: ApiEnvironment | undefined

/** Called whenever one of these values changes, once all are known. */
export function initAnalytics(context: AnalyticsContext): void {
  if (context.sessionUser?.id === undefined || !findProject()) return
  latest = context
  if (client) describeSession(client, context)
  else if (!isStarting) void startClient()
}

/** Part of a sign-out. */
export function resetAnalytics(): void {
  latest = undefined
  if (!client) return
  localStorage.removeItem(IDENTIFY_STATE_KEY)
  flagEnvironment = undefined
  client.reset()
}

/** Without a key for this region nothing is ever sent. */
function findProject() {
  const environment = getApiEnvironment()
  const { us, uk, flagHosts } = deployment.analytics
  const { projectKey, ingestHost } = environment === ApiEnvironment.PRODUCTION_UK ? uk : us
  const flagHost = new Map(Object.entries(flagHosts)).get(environment)
  return projectKey.trim().startsWith(KEY_PREFIX)
    ? { projectKey: projectKey.trim(), ingestHost, flagHost }
    : undefined
}

async function startClient(): Promise<void> {
  isStarting = true
  try {
    await new Promise<void>(whenIdle)
    const project = findProject()
    if (!project || (await isTelemetryDisabled())) return
    const { startClient } = await import('./client/analytics-client')
    client = startClient({ ...project, filters: [dropUnlessEnabled, writeRelease] })
    setFlagSource(client)
    if (latest) describeSession(client, latest)
    client.onFeatureFlags(sendWaitingEvents)
    setEventCapture((name, fields) => client?.capture(name, fields))
  } catch (error) {
    logger.warn('Analytics could not be started', { error })
    isStarting = false
  }
}

// --- every event ------------------------------------------------------------------------------------------

function isCaptureEnabled(): boolean {
  return client?.isFeatureEnabled(FeatureFlag.PosthogCaptureEnabled, { send_event: false }) === true
}

function dropUnlessEnabled(event: OutgoingEvent | null): OutgoingEvent | null {
  return isCaptureEnabled() ? event : null
}

/** An event tells the release that it happened in, not the one that a page registered long ago. */
function writeRelease(event: OutgoingEvent | null): OutgoingEvent | null {
  if (!event || event.event === '$snapshot') return event
  const { channel, appVersion, buildChannel } = latest ?? {}
  const { channel: _channel, app_version: _version, build_channel: _build, ...properties } = event.properties
  return {
    ...event,
    properties: {
      ...properties,
      ...(isKnown(channel) && { channel }),
      ...(isKnown(appVersion) && { app_version: appVersion }),
      ...(isKnown(buildChannel) && { build_channel: buildChannel }),
    },
  }
}

function isKnown(value: string | undefined): boolean {
  return Boolean(value) && value !== UNKNOWN_CHANNEL && value !== UNKNOWN_VERSION
}

// --- who works here ---------------------------------------------------------------------------------------

function describeSession(client: AnalyticsClient, context: AnalyticsContext): void {
  client.register({
    platform: getAppName(),
    partner: context.partner || 'default',
    pbx_partner: context.pbx.partner?.key || 'default',
    session_id: getSessionId(),
  })
  void describeDesktop(client, context)
  const environment = getApiEnvironment()
  if (environment !== flagEnvironment) {
    flagEnvironment = environment
    client.setPersonPropertiesForFlags({ environment, release_ui_contract: RELEASE_UI_CONTRACT })
  }
  identify(client, context)
}

async function describeDesktop(client: AnalyticsClient, { releaseLine }: AnalyticsContext): Promise<void> {
  const bridge = getBridge()
  if (!bridge) return
  const isTranslated = await bridge.invoke('is-translated').catch(() => undefined)
  const properties = {
    arch: bridge.arch,
    os_platform: bridge.osPlatform,
    os_version: bridge.osVersion,
    arm64_translation: isTranslated,
    release_line: releaseLine,
  }
  for (const [name, value] of Object.entries(properties)) {
    if (value === undefined || value === '') client.unregister(name)
    else client.register({ [name]: value })
  }
}

function identify(client: AnalyticsClient, { pbx, sessionUser, ...release }: AnalyticsContext): void {
  const userId = String(sessionUser?.id)
  const person = {
    name: `${sessionUser?.first_name ?? ''} ${sessionUser?.last_name ?? ''}`.trim(),
    email: sessionUser?.email,
    channel: release.channel || UNKNOWN_CHANNEL,
    app_version: release.appVersion || UNKNOWN_VERSION,
    pbx_id: pbx.id,
    pbx_uuid: pbx.uuid,
    pbx_name: pbx.name,
    company_id: pbx.company_id,
    company_uuid: pbx.company_uuid,
    ...(pbx.company_country && { company_country: pbx.company_country }),
    partner: release.partner || 'default',
    pbx_partner: pbx.partner?.key || 'default',
  }
  const payloadKey = JSON.stringify(person)
  const told = readLocalStorageValue<Partial<IdentifyState>>(IDENTIFY_STATE_KEY, {}, asObject({}))
  const isTold = told.userId === userId && told.payloadKey === payloadKey
  if (isTold && client.get_distinct_id() === userId) return
  client.identify(userId, person)
  // While nothing may be sent, nobody was told: the next page says it again.
  if (isCaptureEnabled()) writeLocalStorageValue(IDENTIFY_STATE_KEY, { userId, payloadKey })
}
