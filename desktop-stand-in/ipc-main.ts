// Replaces Electron's `ipcMain`, which receives the messages of the pages.
import { EventEmitter } from 'node:events'

type Handler = (event: object, ...values: unknown[]) => unknown

class IpcMain extends EventEmitter {
  readonly #handlers = new Map<string, Handler>()

  handle(channel: string, handler: Handler): void {
    // A channel has one handler at most. It must be removed before another can take its place.
    if (this.#handlers.has(channel)) {
      throw new Error(`Attempted to register a second handler for '${channel}'`)
    }
    this.#handlers.set(channel, handler)
  }

  handleOnce(channel: string, handler: Handler): void {
    this.handle(channel, (...values) => {
      // Removing the handler before it runs keeps a second call out while the first is still
      // pending, and lets the handler register a successor.
      this.removeHandler(channel)
      return handler(...values)
    })
  }

  removeHandler(channel: string): void {
    this.#handlers.delete(channel)
  }

  /**
   * Being async, it turns a missing handler or an exception in the handler into a rejection.
   */
  async handleInvoke(channel: string, event: object, values: unknown[]): Promise<unknown> {
    const handler = this.#handlers.get(channel)
    if (!handler) throw new Error(`No handler registered for '${channel}'`)
    return handler(event, ...values)
  }
}

export const ipcMain = new IpcMain()
