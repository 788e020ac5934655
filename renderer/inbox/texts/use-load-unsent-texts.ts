// Loads the unsent texts when the app starts, and leads the user to their threads.
import { getDefaultStore } from 'jotai'
import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { showErrorToastWithButton } from '@/core/announcements/toasts'
import { isForbiddenOrNotFoundError } from '@/core/cache/failures'
import { AppRoute } from '@/core/page/app-route'
import { PBX_ID_PARAMETER } from '@/core/page/pbx-parameter'
import { getLocks } from '@/core/page/tab-locks'
import { getApiFamilies } from '@/core/session/use-api'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { appI18n } from '@/core/texts/app-i18n'
import { watchStoredTextsInOtherTabs } from './stored-texts'
import { listUnsentTexts, removeText, unsentTextsAtom } from './unsent-texts'

/**
 * Lists the texts that were not sent before the page was loaded, or by another tab. Shows an error toast about texts from
 * before the page load, because the recipients are still waiting for them. Only the main window calls this hook, while a
 * user is signed in.
 */
export function useLoadUnsentTexts(): void {
  const navigate = useNavigate()
  const showTextsOfLastVisit = useEffectEvent(async () => {
    const texts = getDefaultStore()
      .get(unsentTextsAtom)
      .filter(({ status }) => status === 'failed')
    const message = appI18n.t('logOutWithUnsentTexts.message')
    const label = appI18n.t('popup.messageButtons.openMessage')
    for (const { threadId, pbxId = getCurrentPbxId() } of texts) {
      const thread = await getApiFamilies().messaging.getMessageThread(threadId)
      // The user may have left the message group.
      if (isForbiddenOrNotFoundError(thread) || !hasUnsentText(threadId)) continue
      const solved = waitUntilTextsAreSent(threadId)
      if (await showErrorToastWithButton({ message }, label, solved))
        navigate(`${AppRoute.MESSAGING}?threadId=${threadId}&${PBX_ID_PARAMETER}=${pbxId}`)
      // The user has closed the notice.
      else if (hasUnsentText(threadId)) return
      await solved
    }
  })
  useEffect(() => {
    void listUnsentTexts().then(showTextsOfLastVisit)
    // Without locks, a text that another tab is sending would be listed as failed.
    const listTextsOfOtherTabs = () => void (getLocks() && listUnsentTexts())
    return watchStoredTextsInOtherTabs(listTextsOfOtherTabs, removeText)
  }, [])
}

function hasUnsentText(threadId: number): boolean {
  return getDefaultStore()
    .get(unsentTextsAtom)
    .some(text => text.threadId === threadId)
}

/** Resolves once all unsent texts of a thread were sent or discarded. */
function waitUntilTextsAreSent(threadId: number): Promise<void> {
  return new Promise(resolve => {
    const unsubscribe = getDefaultStore().sub(unsentTextsAtom, () => {
      if (hasUnsentText(threadId)) return
      unsubscribe()
      resolve()
    })
  })
}
