// The live values that all windows see alike, kept for as long as the app runs.
import { isDeepStrictEqual } from 'node:util'
import type { SharedValue, SharedValues, SharedVariable } from './bridge/contract'

export class SharedVariables {
  readonly #values: SharedValues = {
    MessageQueue: [],
    CallList: [],
    ParkingLots: {},
    HybridCallState: {},
    SipConnected: false,
    ActiveCallUuid: null,
    PendingInvitationUuid: null,
    IsAtMaxCallLimit: false,
    CallAnnouncement: null,
    CallListHidesRinging: false,
  }
  readonly #onChange: <Name extends SharedVariable>(name: Name, value: SharedValue<Name>) => void

  constructor(onChange: <Name extends SharedVariable>(name: Name, value: SharedValue<Name>) => void) {
    this.#onChange = onChange
  }

  get<Name extends SharedVariable>(name: Name): SharedValue<Name> {
    return this.#values[name]
  }

  /** Writers repeat themselves: only a value that differs is a change. */
  set<Name extends SharedVariable>(name: Name, value: SharedValue<Name>): void {
    if (isDeepStrictEqual(value, this.#values[name])) return
    this.#values[name] = value
    this.#onChange(name, value)
  }
}
