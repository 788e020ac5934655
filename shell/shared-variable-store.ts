// Stores the values that all windows share while the app runs.
import { isDeepStrictEqual } from 'node:util'
import { getMessageNames } from '../bridge/message'
import type {
  SharedVariableName,
  SharedVariableValue,
  SharedVariableValues,
} from '../bridge/shared-variables'

const INITIAL_VALUES: Readonly<SharedVariableValues> = {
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
  HasUnsavedWork: false,
}

export class SharedVariableStore {
  readonly #values = { ...INITIAL_VALUES }
  readonly #onChange: <Name extends SharedVariableName>(name: Name, value: SharedVariableValue<Name>) => void

  constructor(
    onChange: <Name extends SharedVariableName>(name: Name, value: SharedVariableValue<Name>) => void,
  ) {
    this.#onChange = onChange
  }

  get<Name extends SharedVariableName>(name: Name): SharedVariableValue<Name> {
    return this.#values[name]
  }

  /** Pages often send the same value again. Only a different value counts as a change. */
  set<Name extends SharedVariableName>(name: Name, value: SharedVariableValue<Name>): void {
    if (isDeepStrictEqual(value, this.#values[name])) return
    this.#values[name] = value
    this.#onChange(name, value)
  }

  /** Resets the values of the main page after it was unloaded. Unread texts are kept. */
  resetMainPageValues(): void {
    for (const name of getMessageNames(INITIAL_VALUES)) if (name !== 'MessageQueue') this.#reset(name)
  }

  #reset<Name extends SharedVariableName>(name: Name): void {
    this.set(name, INITIAL_VALUES[name])
  }
}
