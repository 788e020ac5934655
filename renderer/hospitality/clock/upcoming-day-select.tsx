import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { Dropdown } from '@/ui/select/dropdown'
import { getDayOptions } from './time-options'

interface UpcomingDaySelectProps {
  /** The current date in the hotel's time zone, such as "2027-03-28". */
  today: string
  /** The selected date. Empty if there is none. */
  value: string
  onChange: (day: string) => void
  /** Labels the days with their names only, without dates. */
  isBrief?: boolean
  disabled?: boolean
}

/** Selects today or one of the next six days. */
export function UpcomingDaySelect({
  today,
  value,
  onChange,
  isBrief = false,
  disabled = false,
}: UpcomingDaySelectProps) {
  const { t, i18n } = useTranslation()
  const days = useMemo(() => {
    const names: [string, string] = [
      t('hotels.common.today', 'Today'),
      t('hotels.common.tomorrow', 'Tomorrow'),
    ]
    return getDayOptions(today, i18n.language, isBrief ? undefined : names)
  }, [today, i18n.language, isBrief, t])
  return (
    <Dropdown
      aria-label={t('hotels.wakeupScheduler.dayLabel')}
      placeholder={t('hotels.common.dayPlaceholder')}
      items={days.map(day => ({ value: day.value, content: day.label }))}
      selectedValue={value}
      onSelect={onChange}
      disabled={disabled}
    />
  )
}
