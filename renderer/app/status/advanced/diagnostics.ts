// Collects the diagnostics for the support team. They contain neither tokens nor phone numbers of callers.
import { useAtomValue } from 'jotai'
import { useState } from 'react'
import { BUILD_ENVIRONMENT } from '@/core/platform/environment'
import { getAppKind, isDesktopApp } from '@/core/platform/platform'
import { getAuthState } from '@/core/session/auth-state'
import { getJwtExpiryMs } from '@/core/session/jwt'
import { useUserSession } from '@/core/session/use-user-session'
import { useIsDoNotDisturbOn } from '@/core/settings/do-not-disturb'
import { useAppSetting } from '@/core/settings/stored-settings'
import { isStorageBlocked } from '@/core/storage/blocked-storage'
import { useAudioSettings } from '@/telephony/audio/use-audio-settings'
import { activeCallUuidAtom, callListAtom, getCalls, getCurrentCall } from '@/telephony/calls/call-list'
import { connectionHistoryAtom } from '@/telephony/realtime/connection-history'
import { connectionStatusAtom, useOnlineStatus } from '@/telephony/realtime/connection-status'
import { lastHeartbeatAtAtom } from '@/telephony/realtime/heartbeat-liveness'
import { WebSocketService } from '@/telephony/realtime/web-socket-service'
import {
  sipRegistrationErrorAtom,
  sipRegistrationStateAtom,
  transportConnectionStateAtom,
} from '@/telephony/sip/sip-state'
import type { PhoneCall } from '../../../../bridge/calls'
import { useWebAppVersion } from '../../updates/use-web-app-version'

type DiagnosticsSnapshot = ReturnType<typeof useDiagnostics>

export function useDiagnostics(channel: string | null) {
  // Determined once, when the page opens.
  const [{ capturedAt, localStorageWritable }] = useState(() => ({
    capturedAt: new Date().toISOString(),
    localStorageWritable: probeLocalStorage(),
  }))
  const calls = useAtomValue(callListAtom)
  const activeCall = calls.get(useAtomValue(activeCallUuidAtom) ?? '')
  const { permission, input, output } = useAudioSettings()
  const session = useUserSession(all => all)
  const extension = session.currentUserExtension
  return {
    network: { online: useOnlineStatus() },
    sip: {
      registrationState: useAtomValue(sipRegistrationStateAtom),
      registrationError: useAtomValue(sipRegistrationErrorAtom)?.message ?? null,
      transportState: useAtomValue(transportConnectionStateAtom),
    },
    websocket: {
      connectionStatus: useAtomValue(connectionStatusAtom),
      lastPingAt: useAtomValue(lastHeartbeatAtAtom),
      reconnectAttempts: WebSocketService.getReconnectAttempts(),
    },
    audio: {
      micPermission: permission,
      inputCount: input.devices.length,
      outputCount: output.devices.length,
      selectedInput: getSelectedDeviceLabel(input),
      selectedOutput: getSelectedDeviceLabel(output),
    },
    call: getCallDiagnostics(calls.size, activeCall),
    telephony: {
      userId: session.sessionUser?.id ?? null,
      activeExtension: extension?.number ?? null,
      activeExtensionName: extension?.name ?? null,
      activeExtensionId: extension?.id ?? null,
      extensions: (session.pbxExtensions ?? []).map(({ id, number, name, type }) => ({
        id,
        number,
        name,
        type,
        isActiveSession: id === extension?.id,
      })),
      pbxId: session.pbx?.id ?? null,
      pbxUuid: session.pbx?.uuid ?? null,
      pbxName: session.pbx?.name ?? null,
      doNotDisturb: useIsDoNotDisturbOn(),
      respondBusyToSecondCall: useAppSetting(settings => settings.webPhone.hasCallWaiting),
    },
    session: readSessionTokenInfo(),
    environment: {
      appVersion: __APP_VERSION__,
      ...useWebAppVersion(),
      buildEnvironment: BUILD_ENVIRONMENT,
      channel: isDesktopApp() ? channel : 'web',
      platform: getAppKind(),
      notificationPermission: 'Notification' in window ? Notification.permission : 'unsupported',
      localStorageWritable,
      userAgent: navigator.userAgent,
      capturedAt,
    },
    events: useAtomValue(connectionHistoryAtom),
  }
}

export function toDiagnosticsText(snapshot: DiagnosticsSnapshot): string {
  // Reads the values again that may have changed since the last render.
  const websocket = { ...snapshot.websocket, reconnectAttempts: WebSocketService.getReconnectAttempts() }
  const call = getCallDiagnostics(getCalls().size, getCurrentCall())
  const currentValues = {
    websocket,
    call,
    session: readSessionTokenInfo(),
    copiedAt: new Date().toISOString(),
  }
  return JSON.stringify({ ...snapshot, ...currentValues }, null, 2)
}

function getCallDiagnostics(activeCount: number, active: PhoneCall | undefined) {
  return {
    activeCount,
    hasActiveCall: active !== undefined,
    active: active
      ? {
          status: active.status,
          direction: active.direction,
          source: active.callSource,
          isOnHold: active.isOnHold,
          isMuted: active.isMuted,
          durationSeconds: active.startTime
            ? Math.max(0, Math.floor((Date.now() - new Date(active.startTime).getTime()) / 1_000))
            : null,
        }
      : null,
  }
}

function getSelectedDeviceLabel({
  devices,
  preference,
}: ReturnType<typeof useAudioSettings>['input']): string | null {
  return devices.find(({ deviceId }) => deviceId === preference[0])?.label || null
}

function readSessionTokenInfo() {
  const token = getAuthState()?.appSessionJwts?.access_token
  const tokenExpiresAt = token ? getJwtExpiryMs(token) : null
  return {
    hasToken: Boolean(token),
    tokenExpiresAt,
    tokenExpired: tokenExpiresAt !== null && tokenExpiresAt < Date.now(),
  }
}

function probeLocalStorage(): boolean {
  if (isStorageBlocked) return false
  try {
    localStorage.setItem('__diag_probe__', '1')
    localStorage.removeItem('__diag_probe__')
    return true
  } catch {
    return false
  }
}
