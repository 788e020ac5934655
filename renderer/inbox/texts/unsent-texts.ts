// Texts that the service hasn't accepted yet. They are stored outside the components, so that a text that fails after
// its thread was closed is still shown.
import { Mutex } from 'async-mutex'
import { atom, getDefaultStore, useAtomValue } from 'jotai'
import { useEffect, useMemo } from 'react'
import { announce } from '@/core/announcements/announcer'
import { showErrorToast } from '@/core/announcements/toasts'
import { createRecordOnce } from '@/core/http/create-once'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { TextMessage } from '@/core/service/messaging'
import { getApiFamilies } from '@/core/session/use-api'
import { appI18n } from '@/core/texts/app-i18n'
import {
  deleteFailedText,
  loadFailedTexts,
  type OutgoingText,
  storeFailedText,
  watchFailedTextsDeletedInOtherTabs,
} from './failed-texts'
import {
  addCachedMessage,
  fetchMatchingSentMessages,
  getOrFetchLatestMessageId,
  refetchMessages,
} from './message-queries'
import { isThreadOpen } from './open-thread'
import { sendMessage } from './send-message'
import { refetchThread } from './thread-queries'

export interface UnsentText extends OutgoingText {
  status: 'sending' | 'failed'
}

/** The newest text first. */
const unsentTextsAtom = atom<readonly UnsentText[]>([])

export function useUnsentTexts(threadId: number): UnsentText[] {
  const texts = useAtomValue(unsentTextsAtom)
  return useMemo(() => texts.filter(text => text.threadId === threadId), [texts, threadId])
}

/** Loads the texts that could not be sent before the page was loaded. */
export function useLoadFailedTexts(): void {
  useEffect(() => {
    void loadFailedTexts().then(addFailedTexts)
    return watchFailedTextsDeletedInOtherTabs(removeText)
  }, [])
}

export async function sendText(
  pbxId: number,
  draft: Pick<OutgoingText, 'threadId' | 'body' | 'file'>,
): Promise<void> {
  const text = { ...draft, uuid: crypto.randomUUID(), created_at: new Date().toISOString() }
  updateTexts(texts => [{ ...text, status: 'sending' }, ...texts])
  await deliver(pbxId, text)
}

export async function resendText(pbxId: number, text: UnsentText): Promise<void> {
  updateText(text.uuid, { status: 'sending' })
  // Another tab may be sending the same text. This tab waits for it, and sends the text only if it is still unsent.
  await navigator.locks.request(`text ${text.uuid}`, async () => {
    const unsent = findText(text.uuid)
    if (unsent) await deliver(pbxId, unsent)
  })
}

/**
 * Deletes a text that the user has discarded. It stays visible until it is deleted from storage, since a reload would
 * show it again.
 */
export async function discardText({ uuid }: UnsentText): Promise<void> {
  await deleteFailedText(uuid)
  removeText(uuid)
}

/** One mutex for each thread id, so that messages arrive in the order in which they were written. */
const mutexes = new Map<number, Mutex>()

async function deliver(pbxId: number, text: OutgoingText): Promise<void> {
  const { uuid, threadId } = text
  const mutex = mutexes.get(threadId) ?? new Mutex()
  mutexes.set(threadId, mutex)
  try {
    await mutex.runExclusive(async () => {
      const message = await sendOnce(pbxId, text)
      addCachedMessage(pbxId, threadId, message)
      excludeMessage(text, message.id)
    })
  } catch {
    updateText(uuid, { status: 'failed' })
    storeFailedText(findText(uuid) ?? text)
    const message = appI18n.t('a11y.messages.messageFailed')
    if (isThreadOpen(threadId)) announce(message, 'assertive')
    else showErrorToast({ message })
    return
  }
  removeText(uuid)
  void deleteFailedText(uuid)
  announce(appI18n.t('a11y.messages.messageSent'))
  await refetchMessages(pbxId, threadId)
  await refetchThread(pbxId, threadId)
}

/** Sends a text and returns the resulting message, which may already exist from an earlier attempt. */
async function sendOnce(pbxId: number, text: OutgoingText): Promise<TextMessage> {
  const { uuid, threadId, body, file } = text
  const isRetry = text.previousMessageId !== undefined
  const previousMessageId = text.previousMessageId ?? (await getOrFetchLatestMessageId(pbxId, threadId))
  if (!isRetry) updateText(uuid, { previousMessageId })
  return createRecordOnce({
    key: ['text', uuid],
    create: async () =>
      unwrapResponse(
        await sendMessage(getApiFamilies().messaging, { threadId, body, ...(file && { file }) }),
      ),
    findEqual: async ({ isFresh }) => {
      if (!isFresh) return []
      const otherIds = findText(uuid)?.otherMessageIds ?? []
      const messages = await fetchMatchingSentMessages(text)
      return messages.filter(({ id }) => id > previousMessageId && !otherIds.includes(id))
    },
    mayExist: isRetry,
  })
}

/**
 * Stores in the other unsent texts of the thread that this message isn't theirs, since users may send the same text
 * twice.
 */
function excludeMessage({ uuid, threadId }: OutgoingText, messageId: number): void {
  for (const otherText of getDefaultStore().get(unsentTextsAtom)) {
    if (otherText.threadId !== threadId || otherText.uuid === uuid) continue
    const otherMessageIds = [...(otherText.otherMessageIds ?? []), messageId]
    updateText(otherText.uuid, { otherMessageIds })
    if (otherText.status === 'failed') storeFailedText({ ...otherText, otherMessageIds })
  }
}

function addFailedTexts(failedTexts: readonly OutgoingText[]): void {
  updateTexts(texts => {
    const newTexts = failedTexts.filter(({ uuid }) => !texts.some(text => text.uuid === uuid))
    return [...texts, ...newTexts.map(text => ({ ...text, status: 'failed' as const }))].sort(
      (one, otherText) => Date.parse(otherText.created_at) - Date.parse(one.created_at),
    )
  })
}

function findText(uuid: string): UnsentText | undefined {
  return getDefaultStore()
    .get(unsentTextsAtom)
    .find(text => text.uuid === uuid)
}

function updateText(uuid: string, changes: Partial<UnsentText>): void {
  updateTexts(texts => texts.map(text => (text.uuid === uuid ? { ...text, ...changes } : text)))
}

function removeText(uuid: string): void {
  updateTexts(texts => texts.filter(text => text.uuid !== uuid))
}

function updateTexts(update: (texts: readonly UnsentText[]) => readonly UnsentText[]): void {
  getDefaultStore().set(unsentTextsAtom, update)
}
