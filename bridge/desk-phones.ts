// Connects the calls of the main window to the desk phones that are attached to this computer.
import { isAnything, isBoolean, isNumber, isRecord, isString } from './checks'
import { pageMessage, shellMessage } from './message'

/** The remote party of a call, as a desk phone displays it. */
export interface Caller {
  name: string
  number: string
}

const isCaller = isRecord<Caller>({ name: isString, number: isString })

export const pageMessages = {
  'yealink-web-reset': pageMessage('main'),
  'yealink-web-incoming-call': pageMessage<[call: number, caller: Caller]>('main', isDeviceCall, isCaller),
  'yealink-web-outbound-call': pageMessage<[call: number, caller: Caller]>('main', isDeviceCall, isCaller),
  'yealink-web-call-ringing': pageMessage<[isRinging: boolean, call: number]>(
    'main',
    isBoolean,
    isDeviceCall,
  ),
  'yealink-web-call-started': pageMessage<[call: number]>('main', isDeviceCall),
  'yealink-web-call-hold-changed': pageMessage<[isOnHold: boolean, call: number, caller: Caller]>(
    'main',
    isBoolean,
    isDeviceCall,
    isCaller,
  ),
  'yealink-web-call-mute-changed': pageMessage<[isMuted: boolean, call: number]>(
    'main',
    isBoolean,
    isDeviceCall,
  ),
  'yealink-web-call-terminated': pageMessage<[call: number]>('main', isDeviceCall),
}

export const shellMessages = {
  'yealink-device-attached': shellMessage(),
  'yealink-device-btn-press': shellMessage<[button: number, value: unknown]>(isNumber, isAnything),
  'yealink-device-call-action': shellMessage<[call: number, action: number]>(isNumber, isNumber),
}

function isDeviceCall(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) >= 0
}
