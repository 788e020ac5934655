import { getDefaultStore } from 'jotai'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { formatDuration } from '@/core/formats/durations'
import { type CallRecord, CallStatus } from '@/core/service/calls'
import { OpenVoicemailOfCallButton } from '@/people/voicemails/open-voicemail-of-call-button'
import { DateTimeCell, formatDateTimeParts } from '@/ui/list/date-time-cell'
import { PendingValueDots } from '@/ui/placeholder/pending-value-dots'
import { selectedCallDetailsTabAtom } from '../selected-tab'
import styles from './call-cells.module.css'
import { CallOutcomeCell } from './call-outcome-cell'
import { BothPartiesCell, CallPartyCell } from './call-party-cells'
import { CallTranscriptButton } from './call-transcript-button'
import type { CallTableSize } from './list-layout'

interface CallCellsProps {
  call: CallRecord
  isSelected: boolean
  size: CallTableSize
  /** The URL of the call's details. */
  url: string
}

export function CallCells({ call, isSelected, size, url }: CallCellsProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const openTranscript = () => {
    getDefaultStore().set(selectedCallDetailsTabAtom, 'transcripts')
    navigate(url)
  }
  const buttons = (
    <>
      <CallTranscriptButton call={call} onOpen={openTranscript} />
      <OpenVoicemailOfCallButton
        call={call}
        size="sm"
        tooltipText={t('calls.transcriptCell.openVoicemail')}
      />
    </>
  )
  return (
    <>
      <td>
        <DateTimeCell
          moment={call.started_at}
          to={url}
          openLabel={t('callsTable.openCallDetails', formatDateTimeParts(call.started_at))}
          isCurrent={isSelected}
        />
      </td>
      <CallOutcomeCell call={call} isCompact={size !== 'large'} />
      {size === 'small' ? (
        <BothPartiesCell call={call} />
      ) : (
        <>
          <CallPartyCell party={call.from} startedAt={call.started_at} />
          <CallPartyCell party={call.to} startedAt={call.started_at} />
        </>
      )}
      <td className={styles.line}>
        {call.status === CallStatus.InProgress ? (
          <PendingValueDots label={t('callDetailData.inProgress')} />
        ) : (
          formatDuration(call.duration_in_seconds)
        )}
        {size === 'small' && buttons}
      </td>
      {size !== 'small' && <td className={styles.line}>{buttons}</td>}
    </>
  )
}
