import { atom } from 'jotai'

export type CallDetailsTabId = 'overview' | 'transcripts' | 'stats'

/** The tab that was selected last. The next call opens with it. */
export const selectedCallDetailsTabAtom = atom<CallDetailsTabId>('overview')
