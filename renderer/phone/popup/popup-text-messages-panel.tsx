import { MessagesSquare } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '@/ui/placeholder/empty-state'
import type { QueuedText } from '../../../bridge/queued-text'
import { PopupTextMessageList } from './popup-text-message-list'

/** Shows the waiting texts, or a hint that there are none. */
export function PopupTextMessagesPanel({ texts }: { texts: readonly QueuedText[] }) {
  const { t } = useTranslation()
  if (texts.length > 0) return <PopupTextMessageList texts={texts} />
  return (
    <EmptyState
      icon={<MessagesSquare aria-hidden />}
      title={t('popup.emptyStates.noMessages.title')}
      description={t('popup.emptyStates.noMessages.description')}
    />
  )
}
