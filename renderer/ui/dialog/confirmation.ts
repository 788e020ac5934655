// Opens and closes the confirmation dialog, which `ConfirmModal` renders. Only one question is open at a time.
import type { TFunction } from 'i18next'
import { atom, getDefaultStore } from 'jotai'
import type { ReactNode } from 'react'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import { createStoredRecordParser, parseStoredBoolean } from '@/core/storage/stored-value-parsers'

interface QuestionTexts {
  title?: string
  message: ReactNode
  confirmText: string
  cancelText?: string
}

interface ConfirmModalOptions {
  /** Called on each render, so that an open dialog changes its language too. */
  getTexts: (t: TFunction) => QuestionTexts
  /** For actions that cannot be undone. The dialog becomes an `alertdialog` with the focus on the cancel button. */
  isDestructive?: boolean
  /**
   * Adds a checkbox to skip the question in future. `openConfirmationDialog` then calls `onConfirm` without a dialog.
   */
  dontShowAgainKey?: string
  /** False keeps the dialog open after the confirmation, until `closeConfirmationDialog` is called. */
  closeAfterConfirm?: boolean
  onConfirm?: () => void
  onCancel?: () => void
  /** Returns the element to focus after a confirmation that removes the element that had the focus before. */
  getFocusTargetAfterConfirm?: () => HTMLElement | null
}

export interface ConfirmationDialogState extends ConfirmModalOptions {
  id: number
}

export const confirmationDialogAtom = atom<ConfirmationDialogState | null>(null)

let nextId = 0

/** The questions that the user has chosen to skip, by their keys. */
const dontShowAgainAtom = createStoredAtom<Readonly<Record<string, boolean>>>(
  StorageKey.DontShowAgain,
  {},
  createStoredRecordParser(parseStoredBoolean),
)

/**
 * Opens a dialog that calls `onConfirm` or `onCancel`, and doesn't wait for the answer. If the user has chosen to skip
 * this question, calls `onConfirm` immediately. Returns a function that closes the dialog.
 */
export function openConfirmationDialog(options: ConfirmModalOptions): () => void {
  const store = getDefaultStore()
  const { dontShowAgainKey } = options
  const question = { ...options, id: nextId++ }
  if (dontShowAgainKey && store.get(dontShowAgainAtom)[dontShowAgainKey]) options.onConfirm?.()
  else store.set(confirmationDialogAtom, question)
  return () => closeConfirmationDialog(question)
}

export function dontAskAgain(key: string): void {
  getDefaultStore().set(dontShowAgainAtom, all => ({ ...all, [key]: true }))
}

/** Closes the given question, but not one that its callbacks have opened. Without an argument, closes any question. */
export function closeConfirmationDialog(question?: ConfirmationDialogState): void {
  getDefaultStore().set(confirmationDialogAtom, current =>
    question && question !== current ? current : null,
  )
}
