// The session of this page can run out while its user works. A page with the dialog for it stays as it is and
// sends nothing more; one without (the popup window) signs out.
import { atom, getDefaultStore } from 'jotai'

const store = getDefaultStore()
let mountedDialogs = 0

export const sessionExpiredAtom = atom(false)

export function isSessionExpired(): boolean {
  return store.get(sessionExpiredAtom)
}

export function setSessionExpired(isExpired: boolean): void {
  store.set(sessionExpiredAtom, isExpired)
}

/** Called by the dialog when it mounts; it calls the result when it unmounts. */
export function registerSessionExpiredDialog(): () => void {
  mountedDialogs++
  return () => {
    mountedDialogs--
  }
}

export function hasSessionExpiredDialog(): boolean {
  return mountedDialogs > 0
}
