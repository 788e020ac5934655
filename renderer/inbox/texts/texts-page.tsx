import { useAtomValue } from 'jotai'
import { MessageSquareText } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { useSearchParamsState } from '@/core/page/search-params'
import { useUserSession } from '@/core/session/use-user-session'
import { useShowTexting } from '@/ui/branding/use-partner-branding'
import { useListPanelToggle, useToggleListPanelBySelection } from '@/ui/list/list-panel'
import { NoSelection } from '@/ui/list/no-selection'
import { ResponsivePage } from '@/ui/list/responsive-page'
import { ThreadList } from './list/thread-list'
import { openThreadIdAtom, setOpenThreadId } from './open-thread'
import { TextThreadView } from './thread/text-thread-view'

const THREAD_PARAMETER = 'threadId'

/** Lists the threads of the user's groups beside the open thread. */
export function TextsPage() {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const openId = useAtomValue(openThreadIdAtom)
  useLinkedThread()
  useToggleListPanelBySelection(openId)
  useEffect(() => () => setOpenThreadId(undefined), [])
  if (!useShowTexting()) return <Navigate to={AppRoute.HOME} replace />
  if (pbxId === undefined) return null
  return (
    <ResponsivePage
      listPanel={<ThreadList pbxId={pbxId} />}
      detailPanel={
        openId ? (
          <TextThreadView key={openId} pbxId={pbxId} threadId={openId} />
        ) : (
          <NoSelection icon={MessageSquareText} message={t('messagingPage.emptyDetailViewMessage')} />
        )
      }
    />
  )
}

/** Opens the thread whose id a link, a notification or the popup has put into the URL, and removes the id. */
function useLinkedThread(): void {
  const [parameters, changeParameters] = useSearchParamsState()
  const linkedId = Number(parameters.get(THREAD_PARAMETER)) || undefined
  const { togglePanelVisibility } = useListPanelToggle()
  const handleLink = useEffectEvent((threadId: number) => {
    setOpenThreadId(threadId)
    // On a narrow page, the list may cover the thread although that is open already.
    togglePanelVisibility(false)
    changeParameters(
      current => {
        const others = new URLSearchParams(current)
        others.delete(THREAD_PARAMETER)
        return others
      },
      { replace: true },
    )
  })
  useEffect(() => {
    if (linkedId) handleLink(linkedId)
  }, [linkedId])
}
