import { getDefaultStore } from 'jotai'
import { showErrorToast, showErrorToastWithButton, showSuccessToast } from '@/core/announcements/toasts'
import { formatApiError } from '@/core/http/api-error-details'
import { createRecordOnce, is4xxError } from '@/core/http/create-once'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { Logger } from '@/core/logging/logger'
import { AppRoute } from '@/core/page/app-route'
import { getCurrentRouteRoot } from '@/core/page/route-root'
import { watchForUserInput } from '@/core/page/user-input'
import { protectUnsavedWork } from '@/core/session/unsaved-work'
import { getApiFamilies } from '@/core/session/use-api'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { appI18n } from '@/core/texts/app-i18n'
import {
  isAnyModalOpenAtom,
  runWhenNoModalIsOpen,
  setModalState,
  type TextMessageDraft,
} from '@/ui/dialog/modal-state'
import { fetchMatchingSentMessages, refetchMessages } from '../message-queries'
import { openThreadIdAtom, setOpenThreadId } from '../open-thread'
import { sendMessage } from '../send-message'
import { excludeMessage } from '../stored-texts'
import { refetchThread } from '../thread-queries'

const logger = new Logger('messagingQueriesLogger')

type NewText = TextMessageDraft & { groupId: number }

/**
 * Sends a text to a number and opens its thread, which is created if the group has none with this number. If sending
 * fails, the form opens again with the text. Neither opens by itself if the user has gone on working, since the next
 * keys would then go to this recipient.
 */
export async function sendNewText(pbxId: number, draft: NewText, number: string): Promise<void> {
  const stopProtection = protectUnsavedWork()
  const hasUserGoneOn = watchForUserInput()
  const previousOpenId = getDefaultStore().get(openThreadIdAtom)
  let sent: SentText
  try {
    sent = await startThread(draft, number)
  } catch (failure) {
    await returnToForm(pbxId, draft, { failure, canOpenByItself: !hasUserGoneOn() })
    return
  } finally {
    stopProtection()
  }
  const { threadId, messageId } = sent
  draft.onSent?.()
  await excludeMessage(threadId, messageId)
  await refetchMessages(pbxId, threadId)
  await refetchThread(pbxId, threadId)
  const canOpen =
    !hasUserGoneOn() &&
    // A notification may have opened another thread.
    getDefaultStore().get(openThreadIdAtom) === previousOpenId &&
    getCurrentRouteRoot() === AppRoute.MESSAGING &&
    getCurrentPbxId() === pbxId
  if (canOpen) setOpenThreadId(threadId)
  showSuccessToast({ message: appI18n.t('a11y.messages.messageSent') })
}

/** Opens the form again with a text that could not be sent, or lets the user do so. */
async function returnToForm(
  pbxId: number,
  draft: NewText,
  { failure, canOpenByItself }: { failure: unknown; canOpenByItself: boolean },
): Promise<void> {
  const { t } = appI18n
  const message = t('newThreadModal.sendFailed')
  const reason = formatApiError(failure)
  if (canOpenByItself && !getDefaultStore().get(isAnyModalOpenAtom) && getCurrentPbxId() === pbxId) {
    showErrorToast({ message, description: reason })
  } else {
    let description = [draft.recipient, reason].filter(Boolean).join('\n')
    do {
      const isRetried = await showErrorToastWithButton({ message, description }, t('messageInput.retry'))
      if (!isRetried) return
      // The form of another failed text may have been waiting too, and have opened first.
      while (getDefaultStore().get(isAnyModalOpenAtom))
        await new Promise<void>(resolve => runWhenNoModalIsOpen(resolve))
      description = t('newThreadModal.otherPbx')
      // On another PBX, the text would be sent from the wrong office.
    } while (getCurrentPbxId() !== pbxId)
  }
  setModalState('messagingModal', { open: true, draft })
}

interface SentText {
  threadId: number
  messageId: number
}

/**
 * Sends a text in the thread with this number, which is created if there is none. Throws if sending fails. If the
 * service has rejected the text, it also deletes the thread if that is empty.
 */
async function startThread({ groupId, body, file }: NewText, number: string): Promise<SentText> {
  const { messaging } = getApiFamilies()
  const { id: threadId } = unwrapResponse(
    await messaging.createThread({ groupId, externalPhoneNumber: number, name: number }),
  )
  try {
    const { id } = await createRecordOnce({
      key: ['text', threadId, body, file && [file.name, file.size, file.lastModified]],
      create: async () =>
        unwrapResponse(await sendMessage(messaging, { threadId, body, ...(file && { file }) })),
      findEqual: ({ createdBefore }) => fetchMatchingSentMessages({ threadId, body, file }, createdBefore),
    })
    return { threadId, messageId: id }
  } catch (failure) {
    // After any other failure the service may still send the text. The next attempt looks for it in this thread.
    if (is4xxError(failure)) await deleteEmptyThread(threadId)
    throw failure
  }
}

async function deleteEmptyThread(threadId: number): Promise<void> {
  const { messaging } = getApiFamilies()
  const first = await messaging.getMessages({ threadId, limit: 1 })
  if (!first.ok) {
    logger.warn('Failed to check if thread is empty', { threadId, error: first.problem })
  } else if (first.data.count === 0) {
    logger.error('Message creation failed, deleting thread', undefined, { threadId })
    const deletion = await messaging.deleteThread(threadId)
    if (!deletion.ok) {
      logger.error(`Failed to delete thread after message creation failed. ThreadId: ${threadId}`)
    }
  }
}
