import { Voicemail } from 'lucide-react'
import { formatMinutesSeconds } from '@/core/formats/durations'
import { AppRoute } from '@/core/page/app-route'
import type { VoicemailRecord } from '@/core/service/voicemails'
import { dateFormatter } from '@/core/texts/date-label'
import { ListItem } from '@/ui/list/list-item'
import { HighlightedText } from '@/ui/text/highlighted-text'
import { getCallerName } from '../format-caller'
import type { VoicemailBox } from '../voicemail-boxes'
import styles from './voicemail-row.module.css'

/** Characters of formatted phone numbers that a search may leave out. */
const NUMBER_SEPARATORS = ['-', ' ', '(', ')']

interface VoicemailRowProps {
  voicemail: VoicemailRecord
  /** Undefined until the boxes are loaded. */
  box: VoicemailBox | undefined
  isSelected: boolean
  search: string
}

export function VoicemailRow({ voicemail, box, isSelected, search }: VoicemailRowProps) {
  const isUnread = voicemail.read_at === null
  return (
    <ListItem
      to={`${AppRoute.VOICEMAIL}/${voicemail.id}`}
      activated={isSelected}
      shouldShowUnreadDot={isUnread}
      title={
        <HighlightedText
          className={isUnread ? undefined : styles.read}
          query={search}
          permutationFilters={NUMBER_SEPARATORS}
        >
          {getCallerName(voicemail)}
        </HighlightedText>
      }
      subTitle={
        box && (
          <span className={styles.box}>
            {box.isShared && <Voicemail size={14} aria-hidden />} {box.name}
          </span>
        )
      }
      date={dateFormatter(voicemail.created_at)}
      time={formatMinutesSeconds(voicemail.length_in_seconds)}
    />
  )
}
