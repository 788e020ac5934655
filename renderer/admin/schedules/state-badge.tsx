/*
 * Maps a schedule state to a coloured, translated badge and renders nothing without a state.
 * `isNow` only changes the label of `OPEN`; the other two states read the same either way.
 */
import { useTranslation } from 'react-i18next'
import type { ScheduleState } from '@/core/service/schedules'
import { StatusBadge } from '@/ui/badge/status-badge'

export function ScheduleStateBadge({
  state,
  isNow = false,
}: {
  state: ScheduleState | undefined
  isNow?: boolean
}) {
  const { t } = useTranslation()
  if (!state) return null
  const config = {
    OPEN: {
      label: t(isNow ? 'schedule.list.status.openNow' : 'schedule.status.open'),
      colorPalette: 'green',
    },
    CLOSED: { label: t('schedule.status.closed'), colorPalette: 'red' },
    HOLIDAY: { label: t('schedule.status.holiday'), colorPalette: 'orange' },
  } as const
  return <StatusBadge status={state} config={config} />
}
