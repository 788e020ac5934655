import { atom, getDefaultStore } from 'jotai'

/** The thread that is open on the texts' page. What comes in there counts as read. */
export const openThreadIdAtom = atom<number | undefined>(undefined)

export function openThread(threadId: number | undefined): void {
  getDefaultStore().set(openThreadIdAtom, threadId)
}

export function isThreadOpen(threadId: number): boolean {
  return getDefaultStore().get(openThreadIdAtom) === threadId
}

/** Threads of which the page has heard that somebody wrote, and which it has yet to ask for. */
export const writtenThreads = new Set<number>()
