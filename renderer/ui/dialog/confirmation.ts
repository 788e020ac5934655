// The one question that the page asks at a time; `ConfirmModal` shows it.
import type { TFunction } from 'i18next'
import { atom, getDefaultStore } from 'jotai'
import type { ReactNode } from 'react'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asFlag, asRecordOf } from '@/core/storage/stored-shapes'

interface QuestionTexts {
  title?: string
  message: ReactNode
  confirmText: string
  cancelText?: string
}

interface ConfirmModalOptions {
  /** Called when the dialog renders, so that an open one changes its language too. */
  getTexts: (t: TFunction) => QuestionTexts
  /** Something is lost for good: announced at once, and the first key press cancels. */
  isDestructive?: boolean
  /** Offers not to ask this again; once the user has said so, `onConfirm` runs at once. */
  dontShowAgainKey?: string
  /** False keeps the question open until `closeConfirmation`. */
  closeAfterConfirm?: boolean
  onConfirm?: () => void
  onCancel?: () => void
  /** What has the focus after a confirmation, where the place that asked is then gone. */
  getFocusTargetAfterConfirm?: () => HTMLElement | null
}

export interface Question extends ConfirmModalOptions {
  id: number
}

export const questionAtom = atom<Question | null>(null)

let nextId = 0

/** The questions that the user no longer wants to be asked, by their keys. */
const dontShowAgainAtom = storedAtom<Readonly<Record<string, boolean>>>(
  StorageKey.DontShowAgain,
  {},
  asRecordOf(asFlag),
)

export function askToConfirm(options: ConfirmModalOptions): void {
  const store = getDefaultStore()
  const { dontShowAgainKey } = options
  if (dontShowAgainKey && store.get(dontShowAgainAtom)[dontShowAgainKey]) options.onConfirm?.()
  else store.set(questionAtom, { ...options, id: nextId++ })
}

export function dontAskAgain(key: string): void {
  getDefaultStore().set(dontShowAgainAtom, all => ({ ...all, [key]: true }))
}

/** Closes this question, but not another one that its answer has led to; without an argument, any. */
export function closeConfirmation(question?: Question): void {
  getDefaultStore().set(questionAtom, current => (question && question !== current ? current : null))
}
