import { expect, it } from 'vitest'
import {
  getAppUpdateHealth,
  getPhoneServiceHealth,
  getRealtimeConnectionHealth,
  worstHealthLevel,
} from './health'

it.each([
  ['Registered', 'CONNECTED', true, 'healthy', 'Registered & ready'],
  ['Unregistered', 'CONNECTED', false, 'idle', 'Disconnected'],
  ['Initial', 'INITIAL', false, 'idle', 'Disconnected'],
  ['Unregistered', 'DISCONNECTED', true, 'degraded', 'Registration error'],
] as const)(
  'classifies a phone that is %s and %s',
  (registrationState, transportState, hasError, level, label) => {
    const health = getPhoneServiceHealth({ registrationState, transportState, hasError })
    expect([health.level, health.label]).toEqual([level, label])
  },
)

it('does not count idle or unknown states as problems', () => {
  expect(getRealtimeConnectionHealth('CLOSING').level).toBe('unknown')
  expect(getRealtimeConnectionHealth('CONNECTING')).toMatchObject({ level: 'unknown', label: 'Connecting…' })
  expect(worstHealthLevel(['idle', 'unknown', 'healthy'])).toBe('healthy')
  expect(worstHealthLevel(['degraded', 'down', 'degraded'])).toBe('down')
})

it('shows the most important state of the updates', () => {
  const state = {
    isInstallPermissionMissing: false,
    isUpdateBlocked: false,
    isUpdateDownloaded: true,
    isUpdateAvailable: true,
    availableVersion: '2.0.0',
    isChecking: true,
    lastCheckStatus: 'failed',
  } as const
  expect(getAppUpdateHealth(state).label).toBe('Update ready (2.0.0)')
  expect(getAppUpdateHealth({ ...state, isUpdateBlocked: true }).level).toBe('degraded')
  const quiet = { ...state, isUpdateDownloaded: false, isUpdateAvailable: false, isChecking: false }
  expect(getAppUpdateHealth(quiet).label).toBe("Couldn't check for updates")
})
