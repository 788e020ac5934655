// Checks URLs from outside the app. They are parsed in the same way as by the browser.

/** Returns whether the URL is a path of the app. `//host` and `/\host` lead to other sites. */
export function isAppPath(url: string): boolean {
  return url.startsWith('/') && URL.parse(url, location.href)?.host === location.host
}

export function isHttpUrl(url: string): boolean {
  return /^https?:$/.test(URL.parse(url)?.protocol ?? '')
}
