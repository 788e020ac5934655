// The live values that all windows see alike, kept for as long as the app runs.
import { isDeepStrictEqual } from 'node:util'
import type { SharedValue, SharedVariable } from './bridge/contract'

type Values = { [Name in SharedVariable]: SharedValue<Name> }

export class SharedVariables {
  readonly #values: Values = {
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
  readonly #onChange: <Name extends SharedVariable>(name: Name, value: Values[Name]) => void

  constructor(onChange: <Name extends SharedVariable>(name: Name, value: Values[Name]) => void) {
    this.#onChange = onChange
  }

  get<Name extends SharedVariable>(name: Name): Values[Name] {
    return this.#values[name]
  }

  /** Writers repeat themselves: only a value that differs is a change. */
  set<Name extends SharedVariable>(name: Name, value: Values[Name]): void {
    if (isDeepStrictEqual(value, this.#values[name])) return
    this.#values[name] = value
    this.#onChange(name, value)
  }
}
