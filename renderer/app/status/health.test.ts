import { expect, it } from 'vitest'
import { classifyAppUpdates, classifyMessaging, classifyPhoneService, worstHealthLevel } from './health'

it.each([
  ['Registered', 'CONNECTED', true, 'healthy', 'Registered & ready'],
  ['Unregistered', 'CONNECTED', false, 'idle', 'Disconnected'],
  ['Initial', 'INITIAL', false, 'idle', 'Disconnected'],
  ['Unregistered', 'DISCONNECTED', true, 'degraded', 'Registration error'],
] as const)(
  'classifies a phone that is %s and %s',
  (registrationState, transportState, hasError, level, label) => {
    const health = classifyPhoneService({ registrationState, transportState, hasError })
    expect([health.level, health.label]).toEqual([level, label])
  },
)

it('does not count idle or unknown states as problems', () => {
  expect(classifyMessaging('CLOSING').level).toBe('unknown')
  expect(classifyMessaging('CONNECTING')).toMatchObject({ level: 'unknown', label: 'Connecting…' })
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
  expect(classifyAppUpdates(state).label).toBe('Update ready (2.0.0)')
  expect(classifyAppUpdates({ ...state, isUpdateBlocked: true }).level).toBe('degraded')
  const quiet = { ...state, isUpdateDownloaded: false, isUpdateAvailable: false, isChecking: false }
  expect(classifyAppUpdates(quiet).label).toBe("Couldn't check for updates")
})
