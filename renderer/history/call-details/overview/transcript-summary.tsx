import { ThumbsDown, ThumbsUp } from 'lucide-react'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { createUserLogger } from '@/core/session/use-logger'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { DetailSection } from '@/ui/card/detail-section'
import { CopyButton } from '@/ui/copy/copy-button'
import styles from './overview.module.css'

const BUTTON_PROPS = { size: 'sm', variant: IconButtonVariant.Default_100 } as const

const logger = createUserLogger('CallTranscriptSummarySection')

interface TranscriptSummarySectionProps {
  summary?: string | undefined
  /** Whether the transcription is still in progress. */
  isProcessing?: boolean
}

/** Shows the summary that was created with the transcript. */
export function TranscriptSummarySection({ summary, isProcessing = false }: TranscriptSummarySectionProps) {
  const { t } = useTranslation()
  return (
    <DetailSection
      title={t('callDetails.summary.title')}
      actions={
        summary && (
          <>
            <CopyButton
              {...BUTTON_PROPS}
              value={summary}
              tooltipText={t('callDetails.tooltip.copyToClipboard')}
              copyAriaLabel={t('callDetails.tooltip.copyToClipboard')}
              onCopied={() => showSuccessToast({ message: t('callDetails.toast.summaryCopied') })}
              onCopyError={() => showErrorToast({ message: t('callDetails.toast.summaryCopyFailed') })}
            />
            <FeedbackButtons />
          </>
        )
      }
    >
      {summary ? (
        <p>{summary}</p>
      ) : (
        <p className={styles.muted}>
          {t(`callDetails.summary.${isProcessing ? 'processing' : 'notAvailable'}`)}
        </p>
      )}
    </DetailSection>
  )
}

/** Each click shows a message of thanks, but only the first one is logged. */
function FeedbackButtons() {
  const { t } = useTranslation()
  const hasSentFeedback = useRef(false)
  const sendFeedback = (direction: 'up' | 'down') => {
    if (!hasSentFeedback.current) logger.info(`summary_fb_thumbs_${direction}`)
    hasSentFeedback.current = true
    showSuccessToast({ message: t('callDetails.toast.feedbackThanks') })
  }
  return (
    <>
      <IconButton
        {...BUTTON_PROPS}
        actionIcon={ThumbsUp}
        tooltipText={t('callDetails.tooltip.accurate')}
        onClick={() => sendFeedback('up')}
      />
      <IconButton
        {...BUTTON_PROPS}
        actionIcon={ThumbsDown}
        tooltipText={t('callDetails.tooltip.inaccurate')}
        onClick={() => sendFeedback('down')}
      />
    </>
  )
}
