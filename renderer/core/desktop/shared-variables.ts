// Variables that all windows of the desktop app share. The shell stores them, and each page subscribes to changes. In a
// browser, they keep their initial value.
import { useCallback, useState, useSyncExternalStore } from 'react'
import { getShellBridge } from '@/core/platform/platform'
import type {
  CrossWindowValue,
  CrossWindowValues,
  CrossWindowVariableName,
} from '../../../bridge/shared-variables'

/** Subscribes to each variable once per page, as long as it has listeners. */
class SharedVariableSubscriptions {
  readonly #values: Partial<CrossWindowValues> = {}
  readonly #listeners = new Map<CrossWindowVariableName, Set<() => void>>()
  readonly #endings = new Map<CrossWindowVariableName, () => void>()

  subscribe<Name extends CrossWindowVariableName>(name: Name, listener: () => void): () => void {
    const listeners = this.#listeners.get(name) ?? this.#follow(name)
    listeners.add(listener)
    return () => {
      listeners.delete(listener)
      if (listeners.size > 0 || this.#listeners.get(name) !== listeners) return
      this.#endings.get(name)?.()
      this.#endings.delete(name)
      this.#listeners.delete(name)
      delete this.#values[name]
    }
  }

  /** Returns undefined until the shell has sent the value, and while the variable has no listeners. */
  getValue<Name extends CrossWindowVariableName>(name: Name): Partial<CrossWindowValues>[Name] {
    return this.#values[name]
  }

  #follow<Name extends CrossWindowVariableName>(name: Name): Set<() => void> {
    const listeners = new Set<() => void>()
    this.#listeners.set(name, listeners)
    const variables = getShellBridge()?.sharedVariables
    if (!variables) return listeners
    const take = (value: CrossWindowValue<Name>) => {
      this.#values[name] = value
      for (const listener of listeners) listener()
    }
    this.#endings.set(name, variables.subscribe(name, take))
    variables.getValue(name).then(
      // If a change arrived while the request was pending, it is newer than this response.
      value => this.#listeners.get(name) === listeners && this.#values[name] === undefined && take(value),
      error => console.error('Error fetching initial value for', name, error),
    )
    return listeners
  }
}

const subscriptions = new SharedVariableSubscriptions()

type Change<Value> = Value | ((current: Value) => Value)

/** Returns a variable and its setter. The value changes once the shell has sent it to all windows. */
export function useSharedVariable<Name extends CrossWindowVariableName>(
  name: Name,
  initialValue: CrossWindowValue<Name>,
): [CrossWindowValue<Name>, (change: Change<CrossWindowValue<Name>>) => void] {
  const [firstValue] = useState(() => initialValue)
  const subscribe = useCallback((onChange: () => void) => subscriptions.subscribe(name, onChange), [name])
  const read = useCallback(() => {
    const told = subscriptions.getValue(name)
    return told === undefined ? firstValue : told
  }, [name, firstValue])
  const write = useCallback(
    (change: Change<CrossWindowValue<Name>>) =>
      getShellBridge()?.sharedVariables.setValue(name, isFunction(change) ? change(read()) : change),
    [name, read],
  )
  return [useSyncExternalStore(subscribe, read), write]
}

function isFunction<Value>(change: Change<Value>): change is (current: Value) => Value {
  return typeof change === 'function'
}
