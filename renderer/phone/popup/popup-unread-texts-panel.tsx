import { MessagesSquare } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '@/ui/placeholder/empty-state'
import type { QueuedText } from '../../../bridge/queued-text'
import { PopupUnreadTextList } from './popup-unread-text-list'

/** Shows the unread texts, or a hint that there are none. */
export function PopupUnreadTextsPanel({ texts }: { texts: readonly QueuedText[] }) {
  const { t } = useTranslation()
  if (texts.length > 0) return <PopupUnreadTextList texts={texts} />
  return (
    <EmptyState
      icon={<MessagesSquare aria-hidden />}
      title={t('popup.emptyStates.noMessages.title')}
      description={t('popup.emptyStates.noMessages.description')}
    />
  )
}
