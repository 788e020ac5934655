import { EventEmitter } from 'node:events'

/**
 * Makes the methods of a closed window or page throw, as in Electron. `isDestroyed` still works, and listeners can be
 * removed.
 */
export function makeMethodsThrow(target: EventEmitter): void {
  const throwDestroyed = () => {
    throw new TypeError('Object has been destroyed')
  }
  for (
    let type = Object.getPrototypeOf(target);
    type !== EventEmitter.prototype;
    type = Object.getPrototypeOf(type)
  ) {
    for (const [name, { value }] of Object.entries(Object.getOwnPropertyDescriptors(type))) {
      if (typeof value !== 'function' || name === 'constructor' || name === 'isDestroyed') continue
      Object.defineProperty(target, name, { value: throwDestroyed })
    }
  }
}
