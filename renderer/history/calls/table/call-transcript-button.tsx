import { FileText } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { CallRecord } from '@/core/service/calls'
import { DISABLED_BUTTON_ATTRIBUTES } from '@/ui/button/disabled-button'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { HoverPreviewButton } from '@/ui/menu/hover-preview-button'
import { TranscriptHoverPreview } from '../../call-details/overview/transcript-preview'
import { getTranscriptId } from '../call-labels'
import styles from './call-cells.module.css'

interface CallTranscriptButtonProps {
  call: CallRecord
  onOpen: () => void
}

/** Opens the transcript of a call, or explains why there is none. Some calls without a transcript have no button. */
export function CallTranscriptButton({ call, onOpen }: CallTranscriptButtonProps) {
  const { t } = useTranslation()
  const buttonProps = {
    size: 'sm',
    actionIcon: FileText,
    recordName: call.from?.caller_id || call.from?.formatted,
  } as const
  switch (call.transcription_status) {
    case 'COMPLETED':
      return getTranscriptId(call) === undefined ? (
        <IconButton
          {...buttonProps}
          {...DISABLED_BUTTON_ATTRIBUTES}
          variant={IconButtonVariant.Greyed_Out}
          ariaLabel={t('calls.transcriptCell.noTranscript')}
          tooltipText={t('calls.transcriptCell.noTranscriptAvailable')}
        />
      ) : (
        <HoverPreviewButton
          {...buttonProps}
          preview={<TranscriptHoverPreview pbxId={call.pbx.id} callId={call.id} />}
          variant={
            (call.call_sentiment?.customer_overall_score ?? 0) <= -1
              ? IconButtonVariant.Destructive_100
              : IconButtonVariant.Default_100
          }
          tooltipText={t('calls.transcriptCell.viewTranscript')}
          onClick={onOpen}
        />
      )
    case 'IN_PROGRESS':
      return (
        <IconButton
          {...buttonProps}
          {...DISABLED_BUTTON_ATTRIBUTES}
          variant={IconButtonVariant.Pulsate_Blue}
          iconProps={{ className: styles.pulsing }}
          ariaLabel={t('calls.transcriptCell.transcriptInProgress')}
          tooltipText={t('calls.transcriptCell.inProgress')}
        />
      )
    case 'AUDIO_TOO_LONG':
      return (
        <IconButton
          {...buttonProps}
          {...DISABLED_BUTTON_ATTRIBUTES}
          variant={IconButtonVariant.Greyed_Out}
          ariaLabel={t('calls.transcriptCell.transcriptUnavailable')}
          tooltipText={t('calls.transcriptCell.audioTooLong')}
        />
      )
    default:
      return null
  }
}
