import { useQuery } from '@tanstack/react-query'
import { Trash2 } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import type { ScheduleRecord } from '@/core/service/schedules'
import { formatDateTime } from '@/core/texts/moments'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { readScheduleState, scheduleEventsQuery } from '../schedules-queries'
import { ScheduleStateBadge } from '../state-badge'
import { getOpeningHoursSummary } from './hours-summary'
import styles from './schedule-card.module.css'

interface ScheduleCardProps {
  pbxId: number
  schedule: ScheduleRecord
  /** Called with the pressed button. Omitted if the user may not delete schedules. */
  onDelete?: ((button: HTMLElement) => void) | undefined
}

export function ScheduleCard({ pbxId, schedule, onDelete }: ScheduleCardProps) {
  const { t } = useTranslation()
  const hours = useRef<HTMLSpanElement>(null)
  // The hours are only fetched for visible cards, because a PBX may have hundreds of schedules.
  const [wasSeen, setWasSeen] = useState(false)
  useEffect(() => {
    if (!hours.current || wasSeen) return
    const observer = new IntersectionObserver(entries => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) setWasSeen(true)
    })
    observer.observe(hours.current)
    return () => observer.disconnect()
  }, [wasSeen])
  const { data: events } = useQuery({ ...scheduleEventsQuery(pbxId, schedule.id), enabled: wasSeen })
  const summary = events && getOpeningHoursSummary(events, schedule.time_zone)
  return (
    <>
      <Link to={`${AppRoute.SCHEDULES}/${schedule.id}`}>{schedule.name}</Link>
      <ScheduleStateBadge state={readScheduleState(schedule)} isNow />
      <span ref={hours} className={styles.hours}>
        {summary?.kind === 'hours' && summary.text}
        {summary?.kind === 'vary' && t('schedule.list.hoursVary')}
        {summary?.kind === 'none' && t('schedule.list.unavailable')}
      </span>
      <span className={styles.muted}>
        {t('schedule.list.card.lastUpdated')}{' '}
        {schedule.updated_at ? formatDateTime(schedule.updated_at) : t('schedule.list.common.notAvailable')}
      </span>
      {onDelete && (
        <IconButton
          className={styles.delete}
          actionIcon={Trash2}
          variant={IconButtonVariant.Destructive_000}
          size="sm"
          tooltipText={t('schedule.list.deleteTitle')}
          ariaLabel={`${t('schedule.list.deleteTitle')}: ${schedule.name}`}
          onClick={({ currentTarget }) => onDelete(currentTarget)}
        />
      )}
    </>
  )
}
