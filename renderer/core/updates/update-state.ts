// How the desktop app keeps itself up to date, as every screen sees it. `update-watch.ts` writes it down from what the
// shell tells; in a browser it stays as it begins.
import { atom, getDefaultStore } from 'jotai'
import { useAtomSlice } from '@/core/storage/atom-slice'
import type { LastInstallOutcome, UpdateRequirement } from '../../../bridge/updates'

export interface UpdateState {
  /** How far a newer release has come. */
  step: 'none' | 'checking' | 'available' | 'downloading' | 'downloaded'
  /** Of the release that was found. */
  version: string | null
  /** From 0 to 100; null before the download has begun. */
  percent: number | null
  /** How the last check ended, as long as that is worth a line. */
  news: 'upToDate' | 'failed' | null
  /** The last check has found nothing newer. */
  isUpToDate: boolean
  lastCheck: 'pending' | 'succeeded' | 'failed'
  /** Updates fail again and again: the installer may be had by hand. */
  blocked: { downloadUrl: string | null } | null
  /** An article for whoever may not write where the app lies. */
  permissionHelpUrl: string | null
  /** How often the shell has said so: each time is news to whoever has asked. */
  permissionAnswers: number
  requirement: UpdateRequirement | null
  lastInstall: LastInstallOutcome | null
}

const AT_FIRST: UpdateState = {
  step: 'none',
  version: null,
  percent: null,
  news: null,
  isUpToDate: false,
  lastCheck: 'pending',
  blocked: null,
  permissionHelpUrl: null,
  permissionAnswers: 0,
  requirement: null,
  lastInstall: null,
}

const updateStateAtom = atom(AT_FIRST)

export function readUpdateState(): UpdateState {
  return getDefaultStore().get(updateStateAtom)
}

export function changeUpdateState(changes: Partial<UpdateState>): void {
  getDefaultStore().set(updateStateAtom, state => ({ ...state, ...changes }))
}

export function followUpdateState(onChange: () => void): () => void {
  return getDefaultStore().sub(updateStateAtom, onChange)
}

/** One part of it: while a release is fetched, a new figure draws only what shows it. */
export function useUpdateState<Slice>(select: (state: UpdateState) => Slice): Slice {
  return useAtomSlice(updateStateAtom, select)
}

/** A check runs, or the download that follows it. */
export function isUpdateUnderWay({ step }: UpdateState): boolean {
  return step === 'checking' || step === 'available' || step === 'downloading'
}

export function isUpdateDownloaded({ step }: UpdateState): boolean {
  return step === 'downloaded'
}

/** Where the whole installer can be had. */
export function findInstallerUrl({ requirement, blocked }: UpdateState): string | null {
  return requirement?.downloadUrl ?? blocked?.downloadUrl ?? null
}
