// Feature flags that can be changed remotely for each user. The analytics client loads them. Until then, and in a
// deployment without analytics, all flags are disabled.
import { atom, getDefaultStore } from 'jotai'
import { useAtomSlice } from '../storage/atom-slice'

export const FeatureFlag = {
  PosthogCaptureEnabled: 'posthog-capture-enabled',
  ReportingQueueMetrics: 'reporting-queue-metrics',
  ReleaseNotifications: 'release-notifications-ui',
  OrphanedCallCleanup: 'orphaned-call-cleanup',
  AiAgentCreateWizard: 'ai-agent-create-wizard',
  WebphoneSingleCallAudioBypass: 'webphone-single-call-audio-bypass',
  DesktopLeanPopup: 'desktop-lean-popup',
  Announcements: 'announcements',
  Pordo3IframeCalls: 'pordo3-iframe-calls',
  Pordo3CallsExportCsv: 'pordo3-calls-export-csv',
  Pordo3IframeCallDetail: 'pordo3-iframe-call-detail',
  Pordo3IframeCompanies: 'pordo3-iframe-companies',
  Pordo3IframeUsers: 'pordo3-iframe-users',
  Pordo3IframeCompanyOverview: 'pordo3-iframe-company-overview',
  PasswordResetCsEnabled: 'password-reset-cs-enabled',
} as const
export type FeatureFlag = (typeof FeatureFlag)[keyof typeof FeatureFlag]

interface FeatureFlagState {
  /** Whether the flags of the user have been loaded. */
  isReady: boolean
  isEnabled: boolean
  /** The payload of an enabled flag. Keeps its identity as long as its content is equal. */
  payload: unknown
}

/** The part of the analytics client that handles feature flags. */
export interface FeatureFlagSource {
  onFeatureFlags: (
    callback: (flags: string[], variants: object, context?: { errorsLoading?: boolean }) => void,
  ) => () => void
  getFeatureFlagResult: (
    flag: string,
    options: { send_event: boolean },
  ) => { enabled: boolean; payload?: unknown } | undefined
  reloadFeatureFlags: () => void
}

type FlagStates = Partial<Record<FeatureFlag, FeatureFlagState>>

const NOT_LOADED: FeatureFlagState = { isReady: false, isEnabled: false, payload: undefined }

const store = getDefaultStore()
const flagStatesAtom = atom<FlagStates>({})
let source: FeatureFlagSource | undefined
let unsubscribeFromSource = () => {}

export function useFeatureFlag(flag: FeatureFlag): FeatureFlagState {
  return useAtomSlice(flagStatesAtom, states => states[flag] ?? NOT_LOADED)
}

/** Returns the state of a flag, for code outside of components. */
export function getFeatureFlagState(flag: FeatureFlag): FeatureFlagState {
  return store.get(flagStatesAtom)[flag] ?? NOT_LOADED
}

/** Reloads the flags now. The client also reloads them by itself, but less often while the user is inactive. */
export function reloadFeatureFlags(): void {
  source?.reloadFeatureFlags()
}

/** Replaces the source of the flags. Without one, all flags are disabled. */
export function setFeatureFlagSource(newSource: FeatureFlagSource | undefined): void {
  unsubscribeFromSource()
  source = newSource
  store.set(flagStatesAtom, {})
  unsubscribeFromSource =
    newSource?.onFeatureFlags((_flags, _variants, context) => {
      // If loading fails, the previous flags stay.
      if (!context?.errorsLoading) store.set(flagStatesAtom, states => readStates(newSource, states))
    }) ?? (() => {})
}

function readStates(client: FeatureFlagSource, previousStates: FlagStates): FlagStates {
  const states: FlagStates = {}
  for (const flag of Object.values(FeatureFlag)) {
    const { enabled = false, payload } = client.getFeatureFlagResult(flag, { send_event: false }) ?? {}
    const state = { isReady: true, isEnabled: enabled, payload: enabled ? payload : undefined }
    const previousState = previousStates[flag]
    states[flag] =
      previousState && JSON.stringify(previousState) === JSON.stringify(state) ? previousState : state
  }
  return states
}
