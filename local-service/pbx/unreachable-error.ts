/** Thrown if a number can't be reached. `status` is the SIP status for the caller. */
export class UnreachableError extends Error {
  constructor(readonly status: number) {
    super(`The number was not reached: ${status}`)
  }
}

/** Returns the status of an `UnreachableError`. Throws all other errors again. */
export function getSipStatusOrRethrow(error: unknown): number {
  if (error instanceof UnreachableError) return error.status
  throw error
}
