import { atom } from 'jotai'

export type CallDetailsTab = 'overview' | 'transcripts' | 'stats'

/** The tab that was selected last. The next call opens with it. */
export const selectedCallDetailsTabAtom = atom<CallDetailsTab>('overview')
