/** Throws an error, as an expression. The error page uses `cause` to find out what happened. */
export function throwError(message: string, options?: ErrorOptions): never {
  throw new Error(message, options)
}
