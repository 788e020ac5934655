// The state of the dialogs that any screen can open. Each dialog has a key, under which the screen stores the data that
// the dialog needs.
import { atom, getDefaultStore, useAtomValue } from 'jotai'
import type { ClickToCallMode } from '@/core/settings/stored-settings'
import { useAtomSlice } from '@/core/storage/atom-slice'
import type { CallTarget } from './call-target'
import { closeConfirmationDialog, confirmationDialogAtom } from './confirmation'

interface OpenState {
  open: boolean
}

/** An unsent text message. There may be no thread with the recipient yet. */
export interface TextMessageDraft {
  /** The messaging group that sends the text. Defaults to the user's first group. */
  groupId?: number | undefined
  /** By default, the number that the dialog was opened with. */
  recipient?: string | undefined
  body: string
  file?: File | undefined
  /** Called once the text was sent to the recipient that the dialog was opened with. */
  onSent?: (() => void) | undefined
}

interface ModalStates {
  /** `onCallPlaced` is called once the callee is being called. */
  callModal: OpenState & {
    callee?: CallTarget
    overrideCallMode?: ClickToCallMode
    onCallPlaced?: () => void
  }
  extensionModal: OpenState
  /** `resendId` is the fax to send again. */
  faxModal: OpenState & { resendId?: number; number?: string }
  /** `draft` is a text message that could not be sent. */
  messagingModal: OpenState & { number?: string; draft?: TextMessageDraft }
  messagingMarkAllReadModal: OpenState
  /** `refetchUrl` fetches a new URL of the image once `previewUrl` has expired. */
  previewModal: OpenState & {
    previewUrl?: string
    previewFilename?: string
    refetchUrl?: () => Promise<string | undefined>
  }
  parkingModal: OpenState
  callInProgressModal: OpenState
  switchPbxModal: OpenState
  feedbackModal: OpenState
  /** `speedDial` is the one to edit. Without it, the dialog adds a new one. */
  speedDialModal: OpenState & { speedDial?: { id: number; label: string; number: string } }
  moveFaxModal: OpenState
  changelogModal: OpenState
}

export type ModalKey = keyof ModalStates

const CLOSED: OpenState = { open: false }

const ALL_CLOSED: ModalStates = {
  callModal: CLOSED,
  extensionModal: CLOSED,
  faxModal: CLOSED,
  messagingModal: CLOSED,
  messagingMarkAllReadModal: CLOSED,
  previewModal: CLOSED,
  parkingModal: CLOSED,
  callInProgressModal: CLOSED,
  switchPbxModal: CLOSED,
  feedbackModal: CLOSED,
  speedDialModal: CLOSED,
  moveFaxModal: CLOSED,
  changelogModal: CLOSED,
}

const modalStatesAtom = atom(ALL_CLOSED)

/** Returns the state of a dialog, for use in the dialog itself. Screens that open it only need `setModalState`. */
export function useModalState<Key extends keyof ModalStates>(key: Key): ModalStates[Key] {
  return useAtomSlice(modalStatesAtom, states => states[key])
}

/** Opens or closes a dialog. */
export function setModalState<Key extends keyof ModalStates>(key: Key, state: ModalStates[Key]): void {
  getDefaultStore().set(modalStatesAtom, states => ({ ...states, [key]: state }))
}

/** Closes all dialogs, for example when the user signs out or switches the PBX. */
export function closeAllModals(): void {
  getDefaultStore().set(modalStatesAtom, ALL_CLOSED)
  closeConfirmationDialog()
}

/** Dialogs that are not counted as open, because their pages have no keyboard shortcuts to disable. */
const UNCOUNTED_MODALS: (keyof ModalStates)[] = ['speedDialModal', 'moveFaxModal']

/** Whether a dialog is open, except the `UNCOUNTED_MODALS`. */
export const isAnyModalOpenAtom = atom(get => {
  const states = Object.entries(get(modalStatesAtom))
  return (
    get(confirmationDialogAtom) !== null ||
    states.some(([key, { open }]) => open && !UNCOUNTED_MODALS.some(uncounted => uncounted === key))
  )
})

/** Calls `callback` once no dialog is open. Used for dialogs that the app opens by itself. */
export function runWhenNoModalIsOpen(callback: () => void): void {
  const store = getDefaultStore()
  if (!store.get(isAnyModalOpenAtom)) {
    callback()
    return
  }
  const unsubscribe = store.sub(isAnyModalOpenAtom, () => {
    if (store.get(isAnyModalOpenAtom)) return
    unsubscribe()
    callback()
  })
}

/** Returns whether a dialog is open. Pages disable their keyboard shortcuts in the meantime. */
export function useIsAnyModalOpen(): boolean {
  return useAtomValue(isAnyModalOpenAtom)
}
