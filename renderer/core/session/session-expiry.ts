// The session can expire while the user works. A page with the "session expired" dialog then stays open and sends no
// more requests. A page without it (the popup window) signs out.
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

/** Registers a mounted dialog. Returns a function that the dialog calls when it unmounts. */
export function registerSessionExpiredDialog(): () => void {
  mountedDialogs++
  return () => {
    mountedDialogs--
  }
}

/** Returns whether this page contains the dialog. The popup window doesn't. */
export function canShowSessionExpiredDialog(): boolean {
  return mountedDialogs > 0
}
