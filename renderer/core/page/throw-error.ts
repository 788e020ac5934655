/** `throw` for places that take an expression. The `cause` tells the error page what went wrong. */
export function throwError(message: string, options?: ErrorOptions): never {
  throw new Error(message, options)
}
