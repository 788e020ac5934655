import { Sparkles } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { DetailSection } from '@/ui/card/detail-section'
import { CopyButton } from '@/ui/copy/copy-button'
import { formatAiCallSummary, type ParsedAiCallSummary } from './ai-call-summary'
import styles from './overview.module.css'

export function AiCallSummaryCard({ summary }: { summary: ParsedAiCallSummary }) {
  const { t } = useTranslation()
  return (
    <DetailSection
      tone="warning"
      title={
        <>
          <Sparkles size={16} aria-hidden />
          {t('callDetails.tevraSummary.title')}
        </>
      }
      actions={
        <CopyButton
          size="sm"
          variant={IconButtonVariant.Default_100}
          value={() => formatAiCallSummary(summary)}
          tooltipText={t('callDetails.tevraSummary.copy')}
          copyAriaLabel={t('callDetails.tevraSummary.copy')}
          copiedAriaLabel={t('callDetails.tevraSummary.copied')}
          onCopied={() => showSuccessToast({ message: t('callDetails.tevraSummary.copySuccess') })}
          onCopyError={() => showErrorToast({ message: t('callDetails.tevraSummary.copyFailure') })}
        />
      }
    >
      {summary.summary && <p>{summary.summary}</p>}
      {summary.fields.length > 0 && (
        <dl className={styles.fields}>
          {summary.fields.map(({ id, label, value }) => (
            <div key={id}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      )}
    </DetailSection>
  )
}
