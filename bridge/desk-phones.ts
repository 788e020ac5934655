// Connects the calls of the main window to the desk phones that are attached to this computer.
import { isAnything, isFlag, isNumber, isRecord, isText } from './checks'
import { notice, shellNotice } from './message'

/** The remote party of a call, as a desk phone displays it. */
export interface Caller {
  name: string
  number: string
}

const isCaller = isRecord<Caller>({ name: isText, number: isText })

export const pageNotices = {
  'yealink-web-reset': notice('main'),
  'yealink-web-incoming-call': notice<[call: number, caller: Caller]>('main', isDeviceCall, isCaller),
  'yealink-web-outbound-call': notice<[call: number, caller: Caller]>('main', isDeviceCall, isCaller),
  'yealink-web-call-ringing': notice<[isRinging: boolean, call: number]>('main', isFlag, isDeviceCall),
  'yealink-web-call-started': notice<[call: number]>('main', isDeviceCall),
  'yealink-web-call-hold-changed': notice<[isOnHold: boolean, call: number, caller: Caller]>(
    'main',
    isFlag,
    isDeviceCall,
    isCaller,
  ),
  'yealink-web-call-mute-changed': notice<[isMuted: boolean, call: number]>('main', isFlag, isDeviceCall),
  'yealink-web-call-terminated': notice<[call: number]>('main', isDeviceCall),
}

export const shellNotices = {
  'yealink-device-attached': shellNotice(),
  'yealink-device-btn-press': shellNotice<[button: number, value: unknown]>(isNumber, isAnything),
  'yealink-device-call-action': shellNotice<[call: number, action: number]>(isNumber, isNumber),
}

function isDeviceCall(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) >= 0
}
