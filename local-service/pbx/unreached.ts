/** Why nobody was reached, as a SIP status. */
export class Unreached extends Error {
  constructor(readonly status: number) {
    super(`Nobody was reached: ${status}`)
  }
}

/** Anything else that was thrown goes on. */
export function getStatus(error: unknown): number {
  if (error instanceof Unreached) return error.status
  throw error
}
