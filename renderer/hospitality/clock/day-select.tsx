import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { Dropdown } from '@/ui/select/dropdown'
import { listDays } from './time-options'

interface DaySelectProps {
  /** The present day of the hotel, as 2027-03-28. */
  today: string
  /** Empty while none is chosen. */
  value: string
  onChange: (day: string) => void
  /** Tells the weekdays alone. */
  isBrief?: boolean
  disabled?: boolean
}

/** Today or one of the six days after it. */
export function DaySelect({ today, value, onChange, isBrief = false, disabled = false }: DaySelectProps) {
  const { t, i18n } = useTranslation()
  const days = useMemo(() => {
    const names: [string, string] = [
      t('hotels.common.today', 'Today'),
      t('hotels.common.tomorrow', 'Tomorrow'),
    ]
    return listDays(today, i18n.language, isBrief ? undefined : names)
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
