/** Does nothing. Used where a callback is required. */
export function noop(): void {}
