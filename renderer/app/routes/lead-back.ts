interface Address {
  pathname: string
  search: string
}

/** The address of a page that leads back to this one once the user is done there. */
export function leadBack(path: string, { pathname, search }: Address): string {
  const address = pathname + search
  return address === '/' ? path : `${path}?returnUrl=${encodeURIComponent(address)}`
}
