// Values that all windows share. The shell stores them and broadcasts every change.
import type { PhoneCall } from './calls'
import {
  createListTypeGuard,
  createNullableTypeGuard,
  createObjectTypeGuard,
  isBoolean,
  isFiniteNumber,
  isString,
  type TypeGuard,
} from './checks'
import type { QueuedText } from './queued-text'

/** A place where a parked call waits until it is picked up. */
export interface ParkingLot {
  id: number
  label: string
  defaultLabel: string
  /** The number to dial to park a call in this lot, and to pick it up. */
  targetNumber: string
  /** Missing or `unknown` until the PBX has reported it. */
  presence?: 'unknown' | 'connecting' | 'unavailable' | 'available' | undefined
}

/** A message about a call. The popup announces and shows it while the main window is in the background. */
interface CallAnnouncement {
  id: string
  message: string
  /** Epoch milliseconds. */
  sentAt: number
  /** Whether only screen readers get the message, because the popup already shows the same in its list of calls. */
  isSpokenOnly?: boolean
}

export const sharedVariables = {
  MessageQueue: createListTypeGuard(createObjectTypeGuard<QueuedText>({})),
  CallList: createListTypeGuard(
    createObjectTypeGuard<PhoneCall>({
      callUuid: isString,
      status: isString,
      direction: isString,
      callSource: isString,
    }),
  ),
  /** An empty object until the main window has sent a list. */
  ParkingLots: isListOrRecord<ParkingLot>,
  HybridCallState: createObjectTypeGuard<object>({}),
  SipConnected: isBoolean,
  ActiveCallUuid: createNullableTypeGuard(isString),
  PendingInvitationUuid: createNullableTypeGuard(isString),
  IsAtMaxCallLimit: isBoolean,
  CallAnnouncement: createNullableTypeGuard(
    createObjectTypeGuard<CallAnnouncement>({ id: isString, message: isString, sentAt: isFiniteNumber }),
  ),
  /** Whether `CallList` leaves out unanswered calls because the user is on "do not disturb". */
  CallListHidesRinging: isBoolean,
  /** Whether the main window has unsaved work, such as a changed form. */
  HasUnsavedWork: isBoolean,
}

export type SharedVariableName = keyof typeof sharedVariables
export type SharedVariableValues = {
  [Name in SharedVariableName]: (typeof sharedVariables)[Name] extends TypeGuard<infer Value> ? Value : never
}
export type SharedVariableValue<Name extends SharedVariableName> = SharedVariableValues[Name]

export function isSharedVariableValue<Name extends SharedVariableName>(
  name: Name,
  value: unknown,
): value is SharedVariableValue<Name> {
  return sharedVariables[name](value)
}

/** Returns the name of the channel for new values: from a window to the shell, and from there to all windows. */
export const getSharedVariableChannel = (name: string) => `shared-variable:${name}`
export const getSharedVariableRequestChannel = (name: string) => `shared-variable:${name}:get`

function isListOrRecord<Item>(value: unknown): value is Item[] | Record<string, never> {
  return typeof value === 'object' && value !== null
}
