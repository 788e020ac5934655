import type { CloudLogRequest, CloudLogResponse } from './cloud-log-worker'

interface PendingRequest {
  resolve: () => void
  reject: (error: unknown) => void
}

/** Sends requests to the cloud log through a worker. A failed request rejects with the error of the cloud service. */
export class CloudLogClient {
  readonly #worker = new Worker(new URL('./cloud-log-worker.ts', import.meta.url), { type: 'module' })
  readonly #pendingRequests = new Map<number, PendingRequest>()
  #nextId = 1
  /** Whether the worker has crashed. The caller must create a new client then. */
  isBroken = false

  constructor() {
    this.#worker.onmessage = ({ data }: MessageEvent<CloudLogResponse>) => {
      const request = this.#pendingRequests.get(data.id)
      this.#pendingRequests.delete(data.id)
      if (data.error) request?.reject(data.error)
      else request?.resolve()
    }
    this.#worker.onerror = ({ message }) => {
      this.isBroken = true
      this.#worker.terminate()
      for (const { reject } of this.#pendingRequests.values()) reject(new Error(message))
      this.#pendingRequests.clear()
    }
  }

  send(request: CloudLogRequest): Promise<void> {
    const id = this.#nextId++
    return new Promise((resolve, reject) => {
      this.#pendingRequests.set(id, { resolve, reject })
      this.#worker.postMessage({ id, ...request })
    })
  }
}
