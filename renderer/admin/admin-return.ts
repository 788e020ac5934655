// Where the administration leads back to when it is closed. Each tab has a way back of its own.
const KEY = 'adminReturnTo'

export function setAdminReturnTo(address: string): void {
  sessionStorage.setItem(KEY, address)
}

export function getAdminReturnTo(): string {
  return sessionStorage.getItem(KEY) ?? '/'
}
