/*
 * Checks which condition decides the status when several keep the phone from being ready.
 */
import { expect, it } from 'vitest'
import { deriveWebphoneStatus } from './phone-status'

const ready = { registration: 'Registered', transport: 'CONNECTED', microphonePermission: 'granted' } as const

// Rows with two changes fix the precedence: an unregistered phone with a denied microphone gives
// ERROR, not MIC_DENIED.
it.each([
  [{}, 'READY'],
  [{ registration: 'Initial', transport: 'DISCONNECTED' }, 'INITIAL'],
  [{ registration: 'Terminated', transport: 'DISCONNECTED' }, 'TRANSPORT_DISCONNECTED'],
  [{ registration: 'Unregistered', microphonePermission: 'denied' }, 'ERROR'],
  [{ microphonePermission: 'denied' }, 'MIC_DENIED'],
] as const)('%o is %s', (change, status) => {
  expect(deriveWebphoneStatus({ ...ready, ...change })).toBe(status)
})
