import { formatDuration } from '@/core/formats/durations'
import { AppRoute } from '@/core/page/app-route'
import type { CallRecord } from '@/core/service/calls'
import type { Extension } from '@/core/service/extensions'
import { dateFormatter } from '@/core/texts/date-label'
import { ListItem } from '@/ui/list/list-item'
import { getCallDirectionIcon } from '../calls/direction-icons'
import styles from './transcribed-call-row.module.css'
import { getTranscribedCallPartyTexts } from './transcribed-calls'

interface TranscribedCallRowProps {
  call: CallRecord
  lines: readonly Extension[] | undefined
  isSelected: boolean
}

export function TranscribedCallRow({ call, lines = [], isSelected }: TranscribedCallRowProps) {
  const { title, direction, colleague } = getTranscribedCallPartyTexts(call, lines)
  const Direction = getCallDirectionIcon(call.direction)
  return (
    <ListItem
      to={`${AppRoute.CALL_ANALYTICS}/${call.id}`}
      activated={isSelected}
      shouldShowUnreadDot={null}
      title={title}
      subTitle={
        <span className={styles.sides}>
          <Direction size={14} aria-hidden data-missed={call.is_missed || undefined} /> {direction}{' '}
          <span className={styles.colleague}>{colleague}</span>
        </span>
      }
      date={dateFormatter(call.created_at)}
      time={formatDuration(call.duration_in_seconds)}
    />
  )
}
