// Classifies the state of the app's connections and updates, with labels that users understand.
import { appI18n } from '@/core/texts/app-i18n'
import { SipRegistrationState, TransportConnectionState } from '@/telephony/sip/sip-state'

export type HealthLevel = 'healthy' | 'degraded' | 'down' | 'idle' | 'unknown'

export interface Health {
  level: HealthLevel
  label: string
  /** What the user can do. */
  fix?: string
  /** Whether the state will soon change by itself. */
  isTransient?: boolean
}

const t = appI18n.t

/** A higher rank is worse. Idle and unknown states don't affect the overall state. */
const RANKS: Record<HealthLevel, number> = { healthy: 0, degraded: 2, down: 3, idle: -1, unknown: 0 }

export function worstHealthLevel(levels: readonly HealthLevel[]): HealthLevel {
  return levels.reduce<HealthLevel>(
    (worst, level) => (RANKS[level] > RANKS[worst] ? level : worst),
    'healthy',
  )
}

export function getInternetHealth(isOnline: boolean): Health {
  return isOnline
    ? { level: 'healthy', label: t('statusPanel.stateOnline') }
    : { level: 'down', label: t('statusPanel.stateOffline'), fix: t('statusPanel.fixNetworkOffline') }
}

interface PhoneState {
  registrationState: SipRegistrationState
  transportState: TransportConnectionState
  hasError: boolean
}

export function getPhoneServiceHealth({ registrationState, transportState, hasError }: PhoneState): Health {
  const isRegistered = registrationState === SipRegistrationState.Registered
  if (isRegistered && transportState === TransportConnectionState.CONNECTED) {
    return { level: 'healthy', label: t('statusPanel.stateRegisteredReady') }
  }
  if (hasError) {
    return {
      level: 'degraded',
      label: t('statusPanel.stateRegistrationError'),
      fix: t('statusPanel.fixPhoneError'),
    }
  }
  // A phone that is switched off is not an error.
  return { level: 'idle', label: t('statusPanel.stateDisconnected') }
}

export function getRealtimeConnectionHealth(connectionStatus: string): Health {
  switch (connectionStatus) {
    case 'CONNECTING':
      return { level: 'unknown', label: t('statusPanel.stateConnecting'), isTransient: true }
    case 'CONNECTED':
      return { level: 'healthy', label: t('statusPanel.stateConnected') }
    case 'RECONNECTING':
      return {
        level: 'degraded',
        label: t('statusPanel.stateReconnecting'),
        fix: t('statusPanel.fixRealtimeReconnecting'),
        isTransient: true,
      }
    case 'SUSPENDED':
      return {
        level: 'degraded',
        label: t('statusPanel.stateSuspended'),
        fix: t('statusPanel.fixRealtimeSuspended'),
      }
    case 'DISCONNECTED':
      return {
        level: 'down',
        label: t('statusPanel.stateDisconnected'),
        fix: t('statusPanel.fixRealtimeDisconnected'),
      }
    default:
      return { level: 'unknown', label: t('statusPanel.overallUnknown') }
  }
}

interface UpdaterState {
  isInstallPermissionMissing: boolean
  isUpdateBlocked: boolean
  isUpdateDownloaded: boolean
  isUpdateAvailable: boolean
  availableVersion?: string
  isChecking: boolean
  lastCheckStatus: 'pending' | 'succeeded' | 'failed'
}

export function getAppUpdateHealth({ availableVersion: version, ...state }: UpdaterState): Health {
  if (state.isInstallPermissionMissing) {
    return {
      level: 'degraded',
      label: t('statusPanel.stateCantInstallUpdates'),
      fix: t('updatePermissionBanner.message'),
    }
  }
  if (state.isUpdateBlocked) {
    return {
      level: 'degraded',
      label: t('statusPanel.stateUpdateBlocked'),
      fix: t('updateBlockedBanner.message'),
    }
  }
  if (state.isUpdateDownloaded) {
    const label = version
      ? t('statusPanel.stateUpdateReadyVersion', { version })
      : t('statusPanel.stateUpdateReady')
    return { level: 'healthy', label }
  }
  if (state.isUpdateAvailable) {
    const label = version
      ? t('statusPanel.stateUpdateDownloadingVersion', { version })
      : t('statusPanel.stateUpdateDownloading')
    return { level: 'healthy', label, isTransient: true }
  }
  if (state.isChecking) {
    return { level: 'idle', label: t('statusPanel.stateCheckingForUpdates'), isTransient: true }
  }
  switch (state.lastCheckStatus) {
    case 'failed':
      return { level: 'unknown', label: t('statusPanel.stateUpdateCheckFailed') }
    case 'pending':
      return { level: 'idle', label: t('statusPanel.stateNotCheckedYet') }
    case 'succeeded':
      return { level: 'healthy', label: t('statusPanel.labelUpToDate') }
  }
}
