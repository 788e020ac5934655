import type { EventEmitter } from 'node:events'

/**
 * Emits an event, and returns false if a listener prevents its default action. Doesn't wait for asynchronous listeners.
 */
export function emitAndCheckIfAllowed(
  emitter: EventEmitter,
  name: string,
  details: object = {},
  ...values: unknown[]
): boolean {
  let prevented = false
  const event = {
    ...details,
    preventDefault: () => {
      prevented = true
    },
    get defaultPrevented() {
      return prevented
    },
  }
  emitter.emit(name, event, ...values)
  return !prevented
}
