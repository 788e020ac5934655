import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { Dropdown } from '@/ui/select/dropdown'
import { getTimeOptions, searchTimeOptions } from './time-options'

interface TimeSelectProps {
  /** The selected time, such as "07:10". Empty if there is none. */
  value: string
  onChange: (time: string) => void
  /** The interval between the offered times. */
  stepMinutes?: number
  disabled?: boolean
}

/** Selects a time of day. It can also be typed, such as "7p" or "730". */
export function TimeSelect({ value, onChange, stepMinutes, disabled = false }: TimeSelectProps) {
  const { t, i18n } = useTranslation()
  const times = useMemo(() => getTimeOptions(i18n.language, stepMinutes), [i18n.language, stepMinutes])
  const search = useMemo(
    () => ({
      placeholder: t('hotels.common.filterTimesPlaceholder'),
      find: (typed: string) => searchTimeOptions(typed, times).map(time => time.value),
    }),
    [t, times],
  )
  return (
    <Dropdown
      aria-label={t('hotels.wakeupScheduler.timeLabel')}
      placeholder={t('hotels.common.timePlaceholder')}
      items={times.map(time => ({ value: time.value, content: time.label }))}
      selectedValue={value}
      onSelect={onChange}
      menuOptions={{ maxHeight: '15rem' }}
      {...{ search, disabled }}
    />
  )
}
