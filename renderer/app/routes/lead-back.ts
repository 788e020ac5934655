interface Address {
  pathname: string
  search: string
  hash: string
}

/** The address of a page that leads back to this one once the user is done there. */
export function leadBack(path: string, { pathname, search, hash }: Address): string {
  const address = pathname + search + hash
  return address === '/' ? path : `${path}?returnUrl=${encodeURIComponent(address)}`
}
