interface PageLocation {
  pathname: string
  search: string
  hash: string
}

/** Adds the current address to `path` as `returnUrl`, so that the user can return to it. */
export function addReturnUrl(path: string, { pathname, search, hash }: PageLocation): string {
  const url = pathname + search + hash
  return url === '/' ? path : `${path}?returnUrl=${encodeURIComponent(url)}`
}
