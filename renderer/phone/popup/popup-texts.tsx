import { MessagesSquare } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '@/ui/placeholder/empty-state'
import type { QueuedText } from '../../../bridge/queued-text'
import { PopupTextList } from './popup-text-list'

/** Shows the waiting texts, or a hint that there are none. */
export function PopupTexts({ texts }: { texts: readonly QueuedText[] }) {
  const { t } = useTranslation()
  if (texts.length > 0) return <PopupTextList texts={texts} />
  return (
    <EmptyState
      icon={<MessagesSquare aria-hidden />}
      title={t('popup.emptyStates.noMessages.title')}
      description={t('popup.emptyStates.noMessages.description')}
    />
  )
}
