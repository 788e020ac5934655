// Texts that the service has yet to take. They outlive their thread's view: one that fails later is still there.
import { Mutex } from 'async-mutex'
import { atom, getDefaultStore, useAtomValue } from 'jotai'
import { useEffect, useMemo } from 'react'
import { announce } from '@/core/page/announcer'
import { showErrorToast } from '@/core/page/toasts'
import { getApiFamilies } from '@/core/session/use-api'
import { appI18n } from '@/core/texts/app-i18n'
import { placeMessage, restartMessages } from './message-queries'
import { isThreadOpen } from './open-thread'
import {
  dropRefusedText,
  followDroppedTexts,
  keepRefusedText,
  type OutgoingText,
  readRefusedTexts,
} from './refused-texts'
import { sendMessage } from './send-message'
import { renewThread } from './thread-queries'

export interface UnsentText extends OutgoingText {
  status: 'sending' | 'failed'
}

/** The latest first. */
const unsentTextsAtom = atom<readonly UnsentText[]>([])

export function useUnsentTexts(threadId: number): UnsentText[] {
  const texts = useAtomValue(unsentTextsAtom)
  return useMemo(() => texts.filter(text => text.threadId === threadId), [texts, threadId])
}

/** For the page of texts: what was refused before it was loaded is there again. */
export function useRefusedTexts(): void {
  useEffect(() => {
    void readRefusedTexts().then(addRefused)
    return followDroppedTexts(forget)
  }, [])
}

export async function sendText(
  pbxId: number,
  draft: Pick<OutgoingText, 'threadId' | 'body' | 'file'>,
): Promise<void> {
  const text = { ...draft, uuid: crypto.randomUUID(), created_at: new Date().toISOString() }
  change(texts => [{ ...text, status: 'sending' }, ...texts])
  await deliver(pbxId, text)
}

export async function sendAgain(pbxId: number, text: UnsentText): Promise<void> {
  setStatus(text.uuid, 'sending')
  // Another tab may be sending it as well: this one then hears that it has left.
  await navigator.locks.request(`text ${text.uuid}`, async () => {
    if (isUnsent(text.uuid)) await deliver(pbxId, text)
  })
}

/** The user has given it up. It stays in sight for as long as a reload would bring it back. */
export async function discardText({ uuid }: UnsentText): Promise<void> {
  await dropRefusedText(uuid)
  forget(uuid)
}

/** By thread: the words that follow a picture are not to arrive before it. */
const turns = new Map<number, Mutex>()

async function deliver(pbxId: number, text: OutgoingText): Promise<void> {
  const { uuid, threadId, body, file } = text
  const turn = turns.get(threadId) ?? new Mutex()
  turns.set(threadId, turn)
  const answer = await turn.runExclusive(() =>
    sendMessage(getApiFamilies().messaging, { threadId, body, ...(file && { file }) }),
  )
  if (!answer.ok) {
    setStatus(uuid, 'failed')
    keepRefusedText(text)
    const message = appI18n.t('a11y.messages.messageFailed')
    if (isThreadOpen(threadId)) announce(message, 'assertive')
    else showErrorToast({ message })
    return
  }
  placeMessage(pbxId, threadId, answer.data)
  forget(uuid)
  void dropRefusedText(uuid)
  announce(appI18n.t('a11y.messages.messageSent'))
  await restartMessages(pbxId, threadId)
  await renewThread(pbxId, threadId)
}

function addRefused(refused: readonly OutgoingText[]): void {
  change(texts => {
    const unknown = refused.filter(({ uuid }) => !texts.some(text => text.uuid === uuid))
    return [...texts, ...unknown.map(text => ({ ...text, status: 'failed' as const }))].sort(
      (one, other) => Date.parse(other.created_at) - Date.parse(one.created_at),
    )
  })
}

function isUnsent(uuid: string): boolean {
  return getDefaultStore()
    .get(unsentTextsAtom)
    .some(text => text.uuid === uuid)
}

function setStatus(uuid: string, status: UnsentText['status']): void {
  change(texts => texts.map(text => (text.uuid === uuid ? { ...text, status } : text)))
}

function forget(uuid: string): void {
  change(texts => texts.filter(text => text.uuid !== uuid))
}

function change(edit: (texts: readonly UnsentText[]) => readonly UnsentText[]): void {
  getDefaultStore().set(unsentTextsAtom, edit)
}
