import { atom } from 'jotai'

export type CallTab = 'overview' | 'transcripts' | 'stats'

/** The tab that the next call opens with: the last one chosen. */
export const chosenCallTabAtom = atom<CallTab>('overview')
