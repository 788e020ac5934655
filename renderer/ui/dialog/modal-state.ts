// The dialogs that any screen can open without owning them: each has a key, under which a screen leaves what
// the dialog needs to know.
import { atom, getDefaultStore, useAtomValue } from 'jotai'
import type { ClickToCallMode } from '@/core/settings/stored-settings'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { closeConfirmation, questionAtom } from './confirmation'

interface Opening {
  open: boolean
}

/** Whom to call: a number, or one that is known to be somebody's. */
export type Callee = string | { contactNumber: { number: string }; contact: { id: number; name: string } }

export function getCalleeNumber(callee: Callee): string {
  return typeof callee === 'string' ? callee : callee.contactNumber.number
}

/** A text to somebody who may not have a thread yet. */
export interface TextDraft {
  groupId: number
  recipient: string
  body: string
  file?: File | undefined
}

interface ModalStates {
  callModal: Opening & { callee?: Callee; overrideCallMode?: ClickToCallMode }
  extensionModal: Opening
  /** `resendId` is the fax to send again. */
  faxModal: Opening & { resendId?: number; number?: string }
  /** With a `draft` it shows a text that could not be sent. */
  messagingModal: Opening & { number?: string; draft?: TextDraft }
  messagingMarkAllReadModal: Opening
  /** `renewUrl` finds another address of the picture, once its own has run out. */
  previewModal: Opening & {
    previewUrl?: string
    previewFilename?: string
    renewUrl?: () => Promise<string | undefined>
  }
  parkingModal: Opening
  callInProgressModal: Opening
  switchPbxModal: Opening
  feedbackModal: Opening
  /** With a speed dial, it is edited; without one, the dialog adds one. */
  speedDialModal: Opening & { speedDial?: { id: number; label: string; number: string } }
  moveFaxModal: Opening
  changelogModal: Opening
}

export type ModalKey = keyof ModalStates

const CLOSED: Opening = { open: false }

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

/** For the dialog itself: what it was opened with. A screen that only opens one has no need of it. */
export function useModalState<Key extends keyof ModalStates>(key: Key): ModalStates[Key] {
  return useAtomSlice(modalStatesAtom, states => states[key])
}

/** Opens a dialog or closes it. */
export function setModalState<Key extends keyof ModalStates>(key: Key, state: ModalStates[Key]): void {
  getDefaultStore().set(modalStatesAtom, states => ({ ...states, [key]: state }))
}

/** For the frame around them when it goes: what was open does not come back with it. */
export function closeAllModals(): void {
  getDefaultStore().set(modalStatesAtom, ALL_CLOSED)
  closeConfirmation()
}

/** These stand on pages that have no keys of their own to protect. */
const QUIET_MODALS: (keyof ModalStates)[] = ['speedDialModal', 'moveFaxModal']

export const isAnyModalOpenAtom = atom(get => {
  const states = Object.entries(get(modalStatesAtom))
  return (
    get(questionAtom) !== null ||
    states.some(([key, { open }]) => open && !QUIET_MODALS.some(quiet => quiet === key))
  )
})

/** For a dialog that nobody has asked for just now: it comes once the user has done with any other. */
export function whenNoModalIsOpen(act: () => void): void {
  const store = getDefaultStore()
  if (!store.get(isAnyModalOpenAtom)) {
    act()
    return
  }
  const stop = store.sub(isAnyModalOpenAtom, () => {
    if (store.get(isAnyModalOpenAtom)) return
    stop()
    act()
  })
}

/** A page with keys of its own leaves them alone meanwhile. */
export function useIsAnyModalOpen(): boolean {
  return useAtomValue(isAnyModalOpenAtom)
}
