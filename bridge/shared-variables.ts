// The live values that all windows see alike. The shell keeps them and tells every change.
import type { PhoneCall } from './calls'
import { type Check, isFlag, isListOf, isNullOr, isNumber, isRecord, isText } from './checks'
import type { QueuedText } from './queued-text'

/** Where a call waits for whoever fetches it. */
export interface ParkingLot {
  id: number
  label: string
  defaultLabel: string
  /** What is dialled to park a call there and to pick it up. */
  targetNumber: string
  /** Unknown or not there until the PBX has told it. */
  presence?: 'unknown' | 'connecting' | 'unavailable' | 'available' | undefined
}

/** Said by the popup while the main window is in the background. */
interface CallAnnouncement {
  id: string
  message: string
  /** Epoch milliseconds. */
  sentAt: number
}

export const sharedVariables = {
  MessageQueue: isListOf(isRecord<QueuedText>({})),
  CallList: isListOf(
    isRecord<PhoneCall>({ callUuid: isText, status: isText, direction: isText, callSource: isText }),
  ),
  /** No list until the main window has written one: read anything else as empty. */
  ParkingLots: isListOrRecord<ParkingLot>,
  HybridCallState: isRecord<object>({}),
  SipConnected: isFlag,
  ActiveCallUuid: isNullOr(isText),
  PendingInvitationUuid: isNullOr(isText),
  IsAtMaxCallLimit: isFlag,
  CallAnnouncement: isNullOr(isRecord<CallAnnouncement>({ id: isText, message: isText, sentAt: isNumber })),
  /** The list leaves out unanswered calls, because the user doesn't want to be disturbed. */
  CallListHidesRinging: isFlag,
}

export type SharedVariable = keyof typeof sharedVariables
export type SharedValues = {
  [Name in SharedVariable]: (typeof sharedVariables)[Name] extends Check<infer Value> ? Value : never
}
export type SharedValue<Name extends SharedVariable> = SharedValues[Name]

export function isSharedValue<Name extends SharedVariable>(
  name: Name,
  value: unknown,
): value is SharedValue<Name> {
  return sharedVariables[name](value)
}

/** Carries a new value to the shell, and from there to every window. */
export const nameVariableNotice = (name: string) => `shared-variable:${name}`
export const nameVariableRequest = (name: string) => `shared-variable:${name}:get`

function isListOrRecord<Item>(value: unknown): value is Item[] | Record<string, never> {
  return typeof value === 'object' && value !== null
}
