import { useAtomValue } from 'jotai'
import { useMemo } from 'react'
import { isDesktopApp } from '@/core/platform/platform'
import { type AppUpdateState, isUpdateDownloaded, useAppUpdateState } from '@/core/updates/update-state'
import { connectionStatusAtom, useOnlineStatus } from '@/telephony/realtime/connection-status'
import {
  sipRegistrationErrorAtom,
  sipRegistrationStateAtom,
  transportConnectionStateAtom,
} from '@/telephony/sip/sip-state'
import {
  getAppUpdateHealth,
  getInternetHealth,
  getPhoneServiceHealth,
  getRealtimeConnectionHealth,
  type Health,
  type HealthLevel,
  worstHealthLevel,
} from './health'

/** Returns the state of each connection, for the status page, the top banner and the account menu. */
export function useHealthByConnection(): { internet: Health; phoneService: Health; messaging: Health } {
  const isOnline = useOnlineStatus()
  const registrationState = useAtomValue(sipRegistrationStateAtom)
  const transportState = useAtomValue(transportConnectionStateAtom)
  const hasError = useAtomValue(sipRegistrationErrorAtom) !== null
  const connectionStatus = useAtomValue(connectionStatusAtom)
  return {
    internet: getInternetHealth(isOnline),
    phoneService: getPhoneServiceHealth({ registrationState, transportState, hasError }),
    messaging: getRealtimeConnectionHealth(connectionStatus),
  }
}

/** Returns the state of the desktop app's updates, or undefined in browsers. */
export function useAppUpdatesHealth(): Health | undefined {
  // Compares the state as text, so that the progress of a download doesn't re-render.
  const text = useAppUpdateState(state => (isDesktopApp() ? JSON.stringify(classifyUpdateState(state)) : ''))
  return useMemo(() => (text ? JSON.parse(text) : undefined), [text])
}

export function useOverallHealthLevel(): HealthLevel {
  const updates = useAppUpdateState(state => (isDesktopApp() ? classifyUpdateState(state).level : 'idle'))
  const connections = Object.values(useHealthByConnection()).map(({ level }) => level)
  return worstHealthLevel([...connections, updates])
}

function classifyUpdateState(state: AppUpdateState): Health {
  return getAppUpdateHealth({
    isInstallPermissionMissing: state.permissionHelpUrl !== null,
    isUpdateBlocked: state.blocked !== null,
    isUpdateDownloaded: isUpdateDownloaded(state),
    isUpdateAvailable: state.step === 'available' || state.step === 'downloading',
    isChecking: state.step === 'checking',
    lastCheckStatus: state.lastCheck,
    ...(state.version !== null && { availableVersion: state.version }),
  })
}
