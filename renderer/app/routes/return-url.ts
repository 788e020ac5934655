interface Address {
  pathname: string
  search: string
  hash: string
}

/** Adds the current address to `path` as `returnUrl`, so that the user can return to it. */
export function addReturnUrl(path: string, { pathname, search, hash }: Address): string {
  const address = pathname + search + hash
  return address === '/' ? path : `${path}?returnUrl=${encodeURIComponent(address)}`
}
