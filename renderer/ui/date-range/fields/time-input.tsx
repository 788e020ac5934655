import type { KeyboardEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { classNames } from '../../theme/class-names'
import styles from './fields.module.css'
import { DateTimeSegmentInput, selectInputText } from './segment-input'
import { DATE_TIME_SEGMENT_RULES, type TimeSegments } from './segments'

interface TimeInputProps {
  /** Start of the accessible name of each segment, such as "After" in "After hour". */
  label: string
  value: TimeSegments
  /** Shown instead of the translated placeholders. */
  placeholders?: Partial<Record<keyof TimeSegments, string>> | undefined
  disabled?: boolean
  onChange: (value: TimeSegments) => void
}

export function TimeInput({ label, value, placeholders, disabled = false, onChange }: TimeInputProps) {
  const { t } = useTranslation()
  const { hours, minutes, meridiem } = value
  const hasInput = Boolean(hours || minutes)
  // A time is AM unless the user selects PM. The AM/PM segment is filled in with the first digit of the time.
  const change = (part: Partial<TimeSegments>) => onChange({ ...value, meridiem: meridiem || 'AM', ...part })

  const handleMeridiemKeyDown = (event: KeyboardEvent) => {
    const otherMeridiem = meridiem === 'AM' ? 'PM' : 'AM'
    const meridiemByKey: Record<string, 'AM' | 'PM'> = {
      arrowup: otherMeridiem,
      arrowdown: otherMeridiem,
      ' ': otherMeridiem,
      home: 'AM',
      end: 'PM',
      a: 'AM',
      p: 'PM',
      backspace: 'AM',
    }
    const newMeridiem = meridiemByKey[event.key.toLowerCase()]
    if (!newMeridiem || event.ctrlKey || event.metaKey || event.altKey) return
    event.preventDefault()
    change({ meridiem: newMeridiem })
  }
  return (
    <div className={styles.frame} data-disabled={disabled || undefined}>
      <DateTimeSegmentInput
        rule={DATE_TIME_SEGMENT_RULES.hours}
        aria-label={t('dateTimeRangeModal.hourLabel', { label })}
        placeholder={placeholders?.hours ?? t('form.placeholder.timeHours')}
        required={hasInput}
        disabled={disabled}
        value={hours}
        onChange={text => change({ hours: text })}
      />
      <span className={classNames(styles.separator, hasInput && styles.highlighted)} aria-hidden>
        :
      </span>
      <DateTimeSegmentInput
        rule={DATE_TIME_SEGMENT_RULES.minutes}
        aria-label={t('dateTimeRangeModal.minuteLabel', { label })}
        placeholder={placeholders?.minutes ?? t('form.placeholder.timeMinutes')}
        required={hasInput}
        disabled={disabled}
        value={minutes}
        onChange={text => change({ minutes: text })}
      />
      <input
        type="text"
        role="spinbutton"
        inputMode="none"
        autoComplete="off"
        className={classNames(styles.segment, styles.meridiem)}
        aria-label={t('dateTimeRangeModal.meridiemLabel', { label })}
        aria-valuemin={0}
        aria-valuemax={1}
        aria-valuenow={meridiem ? Number(meridiem === 'PM') : undefined}
        aria-valuetext={meridiem || undefined}
        placeholder={placeholders?.meridiem ?? t('form.placeholder.timeMeridiem')}
        disabled={disabled}
        value={meridiem}
        onChange={() => undefined}
        onKeyDown={handleMeridiemKeyDown}
        onFocus={event => {
          selectInputText(event)
          if (!meridiem) change({})
        }}
        onClick={selectInputText}
      />
    </div>
  )
}
