import { useQuery } from '@tanstack/react-query'
import { Voicemail } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { readErrorStatus } from '@/core/cache/failures'
import { createPollingIntervalWhile } from '@/core/cache/query-client'
import { AppRoute } from '@/core/page/app-route'
import { throwError } from '@/core/page/throw-error'
import { voicemailQuery } from '@/core/records/voicemails'
import type { VoicemailRecord } from '@/core/service/voicemails'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { DetailSection } from '@/ui/card/detail-section'
import { CopyButton } from '@/ui/copy/copy-button'
import { LoadingState } from '@/ui/placeholder/loading-state'
import styles from './voicemail-transcription.module.css'

const PENDING_POLL_INTERVAL_MS = 15_000
const FORBIDDEN = 403
const DELETED = 410

interface VoicemailTranscriptionProps {
  pbxId: number
  voicemailId: number
  /** Whether a missing transcription may still arrive. Called after each request. */
  isTranscriptionPending?: () => boolean
}

/** Shows the transcription of a call's voicemail. */
export function VoicemailTranscription({
  pbxId,
  voicemailId,
  isTranscriptionPending = () => false,
}: VoicemailTranscriptionProps) {
  const { t } = useTranslation()
  const { data: voicemail, error } = useQuery({
    ...voicemailQuery(pbxId, voicemailId),
    refetchInterval: createPollingIntervalWhile(
      ({ transcription }) => !transcription && isTranscriptionPending(),
      PENDING_POLL_INTERVAL_MS,
    ),
  })
  return (
    <DetailSection
      title={t('callDetails.voicemail.title')}
      actions={voicemail && <Actions voicemail={voicemail} />}
    >
      {voicemail ? (
        <p>{voicemail.transcription || t('callDetails.voicemail.transcriptionNotAvailable')}</p>
      ) : error ? (
        <TranscriptionError status={readErrorStatus(error)} />
      ) : (
        <LoadingState layout="alert" size="sm" title={t('callDetails.voicemail.loading')} />
      )}
    </DetailSection>
  )
}

function TranscriptionError({ status }: { status: unknown }) {
  const { t } = useTranslation()
  if (status === FORBIDDEN) return <p className={styles.error}>{t('callDetails.voicemail.accessDenied')}</p>
  return <p>{t(`callDetails.voicemail.${status === DELETED ? 'deleted' : 'notAvailable'}`)}</p>
}

function Actions({ voicemail: { id, transcription } }: { voicemail: VoicemailRecord }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const buttonProps = { size: 'sm', variant: IconButtonVariant.Default_100 } as const
  return (
    <>
      <CopyButton
        {...buttonProps}
        value={() => transcription || throwError('The voicemail has no transcription.')}
        tooltipText={t('callDetails.tooltip.copyToClipboard')}
        copyAriaLabel={t('callDetails.tooltip.copyToClipboard')}
        onCopied={() => showSuccessToast({ message: t('callDetails.toast.voicemailTranscriptCopied') })}
        onCopyError={() =>
          showErrorToast({
            message: t(
              transcription
                ? 'callDetails.toast.voicemailTranscriptCopyFailed'
                : 'callDetails.toast.noVoicemailTranscript',
            ),
          })
        }
      />
      <IconButton
        {...buttonProps}
        actionIcon={Voicemail}
        tooltipText={t('callDetails.tooltip.goToVoicemail')}
        onClick={() => navigate(`${AppRoute.VOICEMAIL}/${id}`)}
      />
    </>
  )
}
