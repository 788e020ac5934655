// The live values that all windows see alike, kept for as long as the app runs.
import { isDeepStrictEqual } from 'node:util'
import { listNames } from '../bridge/message'
import type { SharedValue, SharedValues, SharedVariable } from '../bridge/shared-variables'

const FIRST_VALUES: Readonly<SharedValues> = {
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

export class SharedVariables {
  readonly #values = { ...FIRST_VALUES }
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

  /** The calls have gone with the page that had them. Texts that wait to be read stay. */
  forgetMainPage(): void {
    for (const name of listNames(FIRST_VALUES)) if (name !== 'MessageQueue') this.#reset(name)
  }

  #reset<Name extends SharedVariable>(name: Name): void {
    this.set(name, FIRST_VALUES[name])
  }
}
