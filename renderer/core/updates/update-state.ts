// The state of desktop app updates. `update-watch.ts` changes it after messages of the shell. In a browser, it never
// changes.
import { atom, getDefaultStore } from 'jotai'
import { useAtomSlice } from '@/core/storage/atom-slice'
import type { LastInstallOutcome, UpdateRequirement } from '../../../bridge/updates'

export interface AppUpdateState {
  /** The progress of an update. */
  step: 'none' | 'checking' | 'available' | 'downloading' | 'downloaded'
  /** The version of the new release. */
  version: string | null
  /** From 0 to 100, or null before the download has started. */
  percent: number | null
  /** The result of the last check, as long as it should be displayed. */
  checkResult: 'upToDate' | 'failed' | null
  /** Whether the last check found no newer release. */
  isUpToDate: boolean
  lastCheck: 'pending' | 'succeeded' | 'failed'
  /** Set if updates fail repeatedly. Users can then download the installer themselves. */
  blocked: { downloadUrl: string | null } | null
  /** A help page for users without permission to install updates. */
  permissionHelpUrl: string | null
  /** The number of times that the shell has reported the missing permission. Each new report is shown to the user. */
  permissionReports: number
  requirement: UpdateRequirement | null
  lastInstall: LastInstallOutcome | null
}

const INITIAL_STATE: AppUpdateState = {
  step: 'none',
  version: null,
  percent: null,
  checkResult: null,
  isUpToDate: false,
  lastCheck: 'pending',
  blocked: null,
  permissionHelpUrl: null,
  permissionReports: 0,
  requirement: null,
  lastInstall: null,
}

const updateStateAtom = atom(INITIAL_STATE)

export function getAppUpdateState(): AppUpdateState {
  return getDefaultStore().get(updateStateAtom)
}

export function changeAppUpdateState(changes: Partial<AppUpdateState>): void {
  getDefaultStore().set(updateStateAtom, state => ({ ...state, ...changes }))
}

export function watchAppUpdateState(onChange: () => void): () => void {
  return getDefaultStore().sub(updateStateAtom, onChange)
}

/** Returns a part of the state. During a download, only components that show the progress render again. */
export function useAppUpdateState<Slice>(select: (state: AppUpdateState) => Slice): Slice {
  return useAtomSlice(updateStateAtom, select)
}

/** Returns whether a check or the following download is in progress. */
export function isCheckingOrDownloadingUpdate({ step }: AppUpdateState): boolean {
  return step === 'checking' || step === 'available' || step === 'downloading'
}

export function isUpdateDownloaded({ step }: AppUpdateState): boolean {
  return step === 'downloaded'
}

/** Returns the download URL of the installer, or null if the shell has not reported one. */
export function findInstallerUrl({ requirement, blocked }: AppUpdateState): string | null {
  return requirement?.downloadUrl ?? blocked?.downloadUrl ?? null
}
