// Connects the calls of the main window to the desk phones that are attached to this computer.
import { createObjectTypeGuard, isAnything, isBoolean, isFiniteNumber, isString } from './checks'
import { defineMessageToPage, defineMessageToShell } from './message'

/** The remote party of a call, as a desk phone displays it. */
export interface RemoteParty {
  name: string
  number: string
}

const isRemoteParty = createObjectTypeGuard<RemoteParty>({ name: isString, number: isString })

export const messagesToShell = {
  'yealink-web-reset': defineMessageToShell('main'),
  'yealink-web-incoming-call': defineMessageToShell<[call: number, remoteParty: RemoteParty]>(
    'main',
    isDeviceCall,
    isRemoteParty,
  ),
  'yealink-web-outbound-call': defineMessageToShell<[call: number, remoteParty: RemoteParty]>(
    'main',
    isDeviceCall,
    isRemoteParty,
  ),
  'yealink-web-call-ringing': defineMessageToShell<[isRinging: boolean, call: number]>(
    'main',
    isBoolean,
    isDeviceCall,
  ),
  'yealink-web-call-started': defineMessageToShell<[call: number]>('main', isDeviceCall),
  'yealink-web-call-hold-changed': defineMessageToShell<
    [isOnHold: boolean, call: number, remoteParty: RemoteParty]
  >('main', isBoolean, isDeviceCall, isRemoteParty),
  'yealink-web-call-mute-changed': defineMessageToShell<[isMuted: boolean, call: number]>(
    'main',
    isBoolean,
    isDeviceCall,
  ),
  'yealink-web-call-terminated': defineMessageToShell<[call: number]>('main', isDeviceCall),
}

export const messagesToPages = {
  'yealink-device-attached': defineMessageToPage(),
  'yealink-device-btn-press': defineMessageToPage<[button: number, value: unknown]>(
    isFiniteNumber,
    isAnything,
  ),
  'yealink-device-call-action': defineMessageToPage<[call: number, action: number]>(
    isFiniteNumber,
    isFiniteNumber,
  ),
}

function isDeviceCall(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) >= 0
}
