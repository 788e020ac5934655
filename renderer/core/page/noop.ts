/** The callback of whoever waits for nothing. */
export function noop(): void {}
