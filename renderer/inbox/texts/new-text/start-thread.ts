import { showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { createRecordOnce } from '@/core/http/create-once'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { Logger } from '@/core/logging/logger'
import { AppRoute } from '@/core/page/app-route'
import { getCurrentRouteRoot } from '@/core/page/route-root'
import { getApiFamilies } from '@/core/session/use-api'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { appI18n } from '@/core/texts/app-i18n'
import { runWhenNoModalIsOpen, setModalState, type TextMessageDraft } from '@/ui/dialog/modal-state'
import { fetchMatchingSentMessages, refetchMessages } from '../message-queries'
import { setOpenThreadId } from '../open-thread'
import { sendMessage } from '../send-message'
import { refetchThread } from '../thread-queries'

const logger = new Logger('messagingQueriesLogger')

type NewText = TextMessageDraft & { groupId: number }

/**
 * Sends a text to a number and opens its thread, which is created if the group has none with this number. If sending
 * fails, the form opens again with the text as soon as no other dialog is open.
 */
export async function sendNewText(pbxId: number, draft: NewText, number: string): Promise<void> {
  try {
    const threadId = await startThread(draft, number)
    await refetchMessages(pbxId, threadId)
    await refetchThread(pbxId, threadId)
    if (getCurrentRouteRoot() === AppRoute.MESSAGING && getCurrentPbxId() === pbxId) setOpenThreadId(threadId)
    showSuccessToast({ message: appI18n.t('a11y.messages.messageSent') })
  } catch {
    showErrorToast({ message: appI18n.t('newThreadModal.sendFailed') })
    runWhenNoModalIsOpen(() => {
      // On another PBX, the text would be sent from the wrong office.
      if (getCurrentPbxId() === pbxId) setModalState('messagingModal', { open: true, draft })
    })
  }
}

/**
 * Returns the id of the thread once the text was sent. Throws if sending fails, and then deletes the thread if it is
 * empty.
 */
async function startThread({ groupId, body, file }: NewText, number: string): Promise<number> {
  const { messaging } = getApiFamilies()
  const { id: threadId } = unwrapResponse(
    await messaging.createThread({ groupId, externalPhoneNumber: number, name: number }),
  )
  try {
    await createRecordOnce({
      key: ['text', threadId, body, file && [file.name, file.size, file.lastModified]],
      create: async () =>
        unwrapResponse(await sendMessage(messaging, { threadId, body, ...(file && { file }) })),
      findEqual: () => fetchMatchingSentMessages({ threadId, body, file }),
    })
    return threadId
  } catch (failure) {
    await deleteEmptyThread(threadId)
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
