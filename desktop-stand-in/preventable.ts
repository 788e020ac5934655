import type { EventEmitter } from 'node:events'

/** Emits an event whose listeners may prevent what would follow. They aren't waited for. */
export function mayProceed(
  emitter: EventEmitter,
  name: string,
  facts: object = {},
  ...values: unknown[]
): boolean {
  let prevented = false
  const event = {
    ...facts,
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
