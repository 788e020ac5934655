import { atom } from 'jotai'

export type CallTab = 'overview' | 'transcripts' | 'stats'

/** The tab that was selected last. The next call opens with it. */
export const selectedCallTabAtom = atom<CallTab>('overview')
