// Connects the calls of the main window to the desk phones that are attached to this computer.
import { isAnything, isBoolean, isNumber, isObjectWith, isString } from './checks'
import { definePageMessage, defineShellMessage } from './message'

/** The remote party of a call, as a desk phone displays it. */
export interface RemoteParty {
  name: string
  number: string
}

const isRemoteParty = isObjectWith<RemoteParty>({ name: isString, number: isString })

export const pageMessages = {
  'yealink-web-reset': definePageMessage('main'),
  'yealink-web-incoming-call': definePageMessage<[call: number, remoteParty: RemoteParty]>(
    'main',
    isDeviceCall,
    isRemoteParty,
  ),
  'yealink-web-outbound-call': definePageMessage<[call: number, remoteParty: RemoteParty]>(
    'main',
    isDeviceCall,
    isRemoteParty,
  ),
  'yealink-web-call-ringing': definePageMessage<[isRinging: boolean, call: number]>(
    'main',
    isBoolean,
    isDeviceCall,
  ),
  'yealink-web-call-started': definePageMessage<[call: number]>('main', isDeviceCall),
  'yealink-web-call-hold-changed': definePageMessage<
    [isOnHold: boolean, call: number, remoteParty: RemoteParty]
  >('main', isBoolean, isDeviceCall, isRemoteParty),
  'yealink-web-call-mute-changed': definePageMessage<[isMuted: boolean, call: number]>(
    'main',
    isBoolean,
    isDeviceCall,
  ),
  'yealink-web-call-terminated': definePageMessage<[call: number]>('main', isDeviceCall),
}

export const shellMessages = {
  'yealink-device-attached': defineShellMessage(),
  'yealink-device-btn-press': defineShellMessage<[button: number, value: unknown]>(isNumber, isAnything),
  'yealink-device-call-action': defineShellMessage<[call: number, action: number]>(isNumber, isNumber),
}

function isDeviceCall(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) >= 0
}
