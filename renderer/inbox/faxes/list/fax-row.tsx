import { PhoneIncoming, PhoneOutgoing } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { FaxDirection, FaxStatus } from '@/core/formats/call-records'
import type { FaxRecord } from '@/core/service/faxes'
import { dateFormatter } from '@/core/texts/date-label'
import { formatTimeOfDay } from '@/core/texts/moments'
import { Tooltip } from '@/ui/button/tooltip'
import { ListItem } from '@/ui/list/list-item'
import { HighlightedText } from '@/ui/text/highlighted-text'
import { classNames } from '@/ui/theme/class-names'
import { getFaxNumberOrPlaceholder, getFaxStatusText } from '../format-fax'
import styles from './fax-row.module.css'

/** Characters of formatted phone numbers that a search may leave out. */
const NUMBER_SEPARATORS = ['-', ' ', '(', ')']

interface FaxRowProps {
  fax: FaxRecord
  isSelected: boolean
  search: string
}

export function FaxRow({ fax, isSelected, search }: FaxRowProps) {
  const { t } = useTranslation()
  const isUnread = fax.read_at === null
  const Direction = fax.direction === FaxDirection.Outbound ? PhoneOutgoing : PhoneIncoming
  return (
    <ListItem
      to={`/faxes/${fax.id}`}
      activated={isSelected}
      shouldShowUnreadDot={isUnread}
      styleType="fax"
      height="5.5625rem"
      title={
        <HighlightedText
          className={isUnread ? undefined : styles.read}
          query={search}
          permutationFilters={NUMBER_SEPARATORS}
        >
          {getFaxNumberOrPlaceholder(fax)}
        </HighlightedText>
      }
      subTitle={
        <Tooltip content={fax.status === FaxStatus.Pending ? t('fax.tooltip.pending') : ''}>
          <span className={styles.status} data-status={fax.status}>
            <Direction size={14} aria-hidden /> {getFaxStatusText(fax)}
          </span>
        </Tooltip>
      }
      date={dateFormatter(fax.created_at)}
      time={fax.created_at && formatTimeOfDay(fax.created_at)}
      Thumbnail={
        // Faxes must not appear in the session recordings of product analytics.
        <span className={classNames(styles.thumbnail, 'ph-no-capture')}>
          {fax.thumbnail_url && <img src={fax.thumbnail_url} alt="" loading="lazy" />}
        </span>
      }
    />
  )
}
