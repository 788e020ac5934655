// Identifies the user, the PBX and the release for product analytics. The client loads when the page is idle, after a
// user has signed in.
import { createStoredObjectParser } from '@/core/storage/stored-value-parsers'
import { getSessionId } from '../logging/crash-reports'
import { Logger } from '../logging/logger'
import { deployment } from '../platform/deployment'
import { ApiEnvironment, getApiEnvironment } from '../platform/environment'
import { runWhenIdle } from '../platform/idle'
import { getAppKind, getShellBridge } from '../platform/platform'
import { isTelemetryDisabled } from '../platform/shell-requests'
import { readLocalStorageValue, writeLocalStorageValue } from '../storage/local-storage'
import { sendQueuedAnalyticsEvents, setAnalyticsEventHandler } from './captured-events'
import type { AnalyticsClient, OutgoingAnalyticsEvent } from './client/feature-flag-client'
import { FeatureFlag, setFeatureFlagSource } from './feature-flags'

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
  /** The release channel of the desktop app, or "web" in a browser. */
  channel: string
  appVersion: string
  /** The partner key of the edition, or empty for the standard edition. */
  partner: string
  buildChannel: string
  releaseLine: string | undefined
}

/** The user data that was last sent. Stored, so that a new page doesn't send it again. */
interface IdentifyState {
  userId: string
  payloadKey: string
}

const IDENTIFY_STATE_KEY = 'vantri_ph_identify_state'
const KEY_PREFIX = 'phc_'
const UNKNOWN_CHANNEL = 'Unknown Channel Name'
const UNKNOWN_VERSION = 'Unknown App Version'
/** The version of the release notes format that this app can display. Sent to the feature flag service. */
const RELEASE_UI_CONTRACT = 2

const logger = new Logger('Analytics')
let latestContext: AnalyticsContext | undefined
let isStarting = false
let client: AnalyticsClient | undefined
/** The environment that the feature flags were last requested for. */
let flagEnvironment: ApiEnvironment | undefined

/**
 * Starts analytics, or updates the context if it has started. Does nothing without a user or a project key. Must be
 * called again when a value changes.
 */
export function initAnalytics(context: AnalyticsContext): void {
  if (context.sessionUser?.id === undefined || !getAnalyticsProject()) return
  latestContext = context
  if (client) updateSessionProperties(client, context)
  else if (!isStarting) void startClient()
}

/** Removes the user from analytics after a sign-out. */
export function resetAnalytics(): void {
  latestContext = undefined
  if (!client) return
  localStorage.removeItem(IDENTIFY_STATE_KEY)
  flagEnvironment = undefined
  client.reset()
}

/** Returns the analytics project for this region, or undefined if it has no key. Nothing is sent then. */
function getAnalyticsProject() {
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
    await new Promise<void>(runWhenIdle)
    const project = getAnalyticsProject()
    if (!project || (await isTelemetryDisabled())) return
    const { startAnalyticsClient } = await import('./client/feature-flag-client')
    client = startAnalyticsClient({ ...project, filters: [dropIfCaptureDisabled, addRelease] })
    setFeatureFlagSource(client)
    if (latestContext) updateSessionProperties(client, latestContext)
    client.onFeatureFlags(sendQueuedAnalyticsEvents)
    setAnalyticsEventHandler((name, fields) => client?.capture(name, fields))
  } catch (error) {
    logger.warn('Analytics could not be started', { error })
    isStarting = false
  }
}

// --- filters for all events -------------------------------------------------------------------------------

function isCaptureEnabled(): boolean {
  return client?.isFeatureEnabled(FeatureFlag.PosthogCaptureEnabled, { send_event: false }) === true
}

function dropIfCaptureDisabled(event: OutgoingAnalyticsEvent | null): OutgoingAnalyticsEvent | null {
  return isCaptureEnabled() ? event : null
}

/** Adds the current release to an event. The client may have registered the release of an earlier page load. */
function addRelease(event: OutgoingAnalyticsEvent | null): OutgoingAnalyticsEvent | null {
  if (!event || event.event === '$snapshot') return event
  const { channel, appVersion, buildChannel } = latestContext ?? {}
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

// --- user and device --------------------------------------------------------------------------------------

function updateSessionProperties(client: AnalyticsClient, context: AnalyticsContext): void {
  client.register({
    platform: getAppKind(),
    partner: context.partner || 'default',
    pbx_partner: context.pbx.partner?.key || 'default',
    session_id: getSessionId(),
  })
  void updateDesktopProperties(client, context)
  const environment = getApiEnvironment()
  if (environment !== flagEnvironment) {
    flagEnvironment = environment
    client.setPersonPropertiesForFlags({ environment, release_ui_contract: RELEASE_UI_CONTRACT })
  }
  identifyUser(client, context)
}

async function updateDesktopProperties(
  client: AnalyticsClient,
  { releaseLine }: AnalyticsContext,
): Promise<void> {
  const bridge = getShellBridge()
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

function identifyUser(client: AnalyticsClient, { pbx, sessionUser, ...release }: AnalyticsContext): void {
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
  const storedState = readLocalStorageValue<Partial<IdentifyState>>(
    IDENTIFY_STATE_KEY,
    {},
    createStoredObjectParser({}),
  )
  const isAlreadySent = storedState.userId === userId && storedState.payloadKey === payloadKey
  if (isAlreadySent && client.get_distinct_id() === userId) return
  client.identify(userId, person)
  // While capturing is disabled, the client drops the data. The next page load must send it again.
  if (isCaptureEnabled()) writeLocalStorageValue(IDENTIFY_STATE_KEY, { userId, payloadKey })
}
