import { atom, getDefaultStore } from 'jotai'

/** The thread that is open on the texts page. Messages received in it count as read. */
export const openThreadIdAtom = atom<number | undefined>(undefined)

export function setOpenThreadId(threadId: number | undefined): void {
  getDefaultStore().set(openThreadIdAtom, threadId)
}

export function isThreadOpen(threadId: number): boolean {
  return getDefaultStore().get(openThreadIdAtom) === threadId
}

/** Threads with a new message that an event has reported, but that hasn't been fetched yet. */
export const threadIdsWithUnfetchedMessages = new Set<number>()
