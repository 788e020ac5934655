// Where an address leads that was written outside the app. Read as the browser will read it.

/** A screen of the app. `//host` and `/\host` name another site. */
export function isAppPath(address: string): boolean {
  return address.startsWith('/') && URL.parse(address, location.href)?.host === location.host
}

export function isWebAddress(address: string): boolean {
  return /^https?:$/.test(URL.parse(address)?.protocol ?? '')
}
