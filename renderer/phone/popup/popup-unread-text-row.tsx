import { ChevronDown, ChevronUp } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import type { QueuedText } from '../../../bridge/queued-text'
import { useCallButtonGuard } from '../call-button-guard'
import { PopupPersonSummary } from './popup-person-summary'
import styles from './popup-unread-text-list.module.css'
import { LazyCallerNumber } from './preloaded-components'
import { formatTimeAgo } from './time-ago'

interface PopupTextProps {
  text: QueuedText
  /** Whether the content of the text is hidden, for privacy. */
  isPrivate: boolean
  isOpen: boolean
  /** Missing if the text is always expanded. */
  onToggle?: (() => void) | undefined
  onDismiss: () => void
  onOpen: () => void
}

export function PopupUnreadTextRow({ text, isPrivate, isOpen, onToggle, onDismiss, onOpen }: PopupTextProps) {
  const { t } = useTranslation()
  const id = useId()
  const buttons = useCallButtonGuard()
  const { name, external_phone_number: number, latest_message: message } = text
  const Chevron = isOpen ? ChevronUp : ChevronDown
  return (
    <li className={styles.text} data-open={isOpen || undefined}>
      <button
        type="button"
        className={styles.summary}
        aria-expanded={isOpen}
        aria-controls={isOpen ? id : undefined}
        aria-disabled={!onToggle || undefined}
        onClick={onToggle}
      >
        <PopupPersonSummary
          name={
            name && name === number ? (
              <LazyCallerNumber number={number} />
            ) : (
              name || t('popup.messages.unknownSender')
            )
          }
          line={number && <LazyCallerNumber number={number} />}
        />
        <span className={styles.age}>{message && formatTimeAgo(message.created_at)}</span>
        {onToggle && <Chevron size={16} aria-hidden />}
      </button>
      {isOpen && (
        <div id={id} className={styles.content}>
          <p className={styles.body} data-private={isPrivate || undefined}>
            {message && (message.body || t('a11y.messages.attachment'))}
          </p>
          <div ref={buttons} className={styles.buttons}>
            <VantriButton size="sm" variant={ButtonVariant.Neutral_200} onClick={onDismiss}>
              {t('popup.messageButtons.dismiss')}
            </VantriButton>
            <VantriButton size="sm" onClick={onOpen}>
              {t('popup.messageButtons.openMessage')}
            </VantriButton>
          </div>
        </div>
      )}
    </li>
  )
}
