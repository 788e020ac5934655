// Checks URLs from outside the app. They are parsed in the same way as by the browser.

/** Returns whether the URL is a path of the app. `//host` and `/\host` lead to other sites. */
export function isAppPath(address: string): boolean {
  return address.startsWith('/') && URL.parse(address, location.href)?.host === location.host
}

export function isHttpUrl(address: string): boolean {
  return /^https?:$/.test(URL.parse(address)?.protocol ?? '')
}
