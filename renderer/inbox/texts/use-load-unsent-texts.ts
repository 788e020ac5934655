// Loads the unsent texts when the app starts, and leads the user to their threads.
import { getDefaultStore, useAtomValue } from 'jotai'
import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { showErrorToastWithButton } from '@/core/announcements/toasts'
import { isForbiddenOrNotFoundError } from '@/core/cache/failures'
import { AppRoute } from '@/core/page/app-route'
import { PBX_ID_PARAMETER } from '@/core/page/pbx-parameter'
import { getLocks } from '@/core/page/tab-locks'
import { sessionExpiredAtom } from '@/core/session/session-expiry'
import { getApiFamilies } from '@/core/session/use-api'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { appI18n } from '@/core/texts/app-i18n'
import { watchStoredTextsInOtherTabs } from './stored-texts'
import {
  listUnsentTexts,
  removeText,
  removeThreadFromNotice,
  unsentTextsAtom,
  updateText,
} from './unsent-texts'

/**
 * Lists the texts that were not sent before the page was loaded, or by another tab. Shows a notice about texts from
 * before the page load, and about those that fail while their thread isn't open, because the recipients are still waiting
 * for them. Only the main window calls this hook, while a user is signed in.
 */
export function useLoadUnsentTexts(): void {
  useEffect(() => {
    void listUnsentTexts().then(addListedTextsToNotice)
    // Without locks, a text that another tab is sending would be listed as failed.
    const listTextsOfOtherTabs = () => void (getLocks() && listUnsentTexts())
    return watchStoredTextsInOtherTabs(listTextsOfOtherTabs, removeText)
  }, [])
  useUnsentTextNotice()
}

async function addListedTextsToNotice(): Promise<void> {
  const texts = getDefaultStore().get(unsentTextsAtom)
  for (const { uuid, threadId, pbxId = getCurrentPbxId(), isNoticeClosed } of texts) {
    if (isNoticeClosed) continue
    const thread = await getApiFamilies().messaging.getMessageThread(threadId)
    // The user may have left the message group.
    if (!isForbiddenOrNotFoundError(thread)) updateText(uuid, { pbxId, isInNotice: true })
  }
}

/**
 * Shows the notice for one thread at a time, the latest text first. After an outage, a toast for each thread would cover
 * the page. If the thread belongs to another PBX, the link asks the user to switch.
 */
function useUnsentTextNotice(): void {
  const navigate = useNavigate()
  const isSessionExpired = useAtomValue(sessionExpiredAtom)
  const text = useAtomSlice(unsentTextsAtom, texts =>
    texts.find(text => text.isInNotice && text.status === 'failed'),
  )
  const threadId = isSessionExpired ? undefined : text?.threadId
  const description = [text?.contactName, text?.reason].filter(Boolean).join('\n')
  const openThread = useEffectEvent((id: number) =>
    navigate(`${AppRoute.MESSAGING}?threadId=${id}&${PBX_ID_PARAMETER}=${text?.pbxId}`),
  )
  useEffect(() => {
    if (threadId === undefined) return
    const abortController = new AbortController()
    const { signal } = abortController
    const message = appI18n.t('a11y.messages.messageFailed')
    const label = appI18n.t('popup.messageButtons.openMessage')
    void showErrorToastWithButton({ message, description }, label, signal).then(isPressed => {
      if (signal.aborted) return
      if (isPressed) openThread(threadId)
      removeThreadFromNotice(threadId)
    })
    return () => abortController.abort()
  }, [threadId, description])
}
