import { expect, it } from 'vitest'
import { deriveWebphoneStatus } from './phone-status'

const ready = {
  registration: 'Registered',
  transport: 'CONNECTED',
  microphonePermission: 'granted',
  activeCallStatus: undefined,
} as const

it.each([
  [{}, 'READY'],
  [{ registration: 'Initial', transport: 'DISCONNECTED' }, 'INITIAL'],
  [{ registration: 'Terminated', transport: 'DISCONNECTED' }, 'TRANSPORT_DISCONNECTED'],
  [{ registration: 'Unregistered', activeCallStatus: 'CONNECTED' }, 'ERROR'],
  [{ microphonePermission: 'denied', activeCallStatus: 'RINGING' }, 'MIC_DENIED'],
  [{ activeCallStatus: 'INITIAL' }, 'CALL_CONNECTING'],
  [{ activeCallStatus: 'RINGING' }, 'RINGING'],
  [{ activeCallStatus: 'CONNECTED' }, 'CALL_ACTIVE'],
  [{ activeCallStatus: 'ENDING_CALL' }, 'READY'],
] as const)('%o is %s', (change, status) => {
  expect(deriveWebphoneStatus({ ...ready, ...change })).toBe(status)
})
