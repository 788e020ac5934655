/** Thrown if a number can't be reached. `status` is the SIP status for the caller. */
export class Unreached extends Error {
  constructor(readonly status: number) {
    super(`The number was not reached: ${status}`)
  }
}

/** Returns the status of an `Unreached` error. Throws all other errors again. */
export function getStatus(error: unknown): number {
  if (error instanceof Unreached) return error.status
  throw error
}
