/*
 * Renders the month, day and year of one date as separate inputs and reports all three texts
 * whenever one changes. It keeps no state: the changed text is merged into the value from the
 * parent, which must pass the result back.
 */
import { useTranslation } from 'react-i18next'
import { classNames } from '../../theme/class-names'
import styles from './fields.module.css'
import { DateTimeSegmentInput } from './segment-input'
import { DATE_TIME_SEGMENT_RULES, type DateSegments, parseDateFromSegments, toDateSegments } from './segments'

interface DateInputProps {
  /** Start of the accessible name of each segment, such as "After" in "After month". */
  label: string
  value: DateSegments
  /** Shown instead of the translated placeholders. */
  placeholders?: Partial<DateSegments> | undefined
  /** Whether the next day that is selected in the calendar is entered here. */
  isActive?: boolean
  onChange: (value: DateSegments) => void
}

export function DateInput({ label, value, placeholders, isActive = false, onChange }: DateInputProps) {
  const { t } = useTranslation()
  const { month, day, year } = value
  // One filled segment makes all three required, while an untouched date stays optional.
  const hasInput = Boolean(month || day || year)
  const change = (part: Partial<DateSegments>) => {
    const typed = { ...value, ...part }
    const date = parseDateFromSegments(typed)
    // A complete date is written back from the parsed date, which corrects impossible days:
    // 02/30/2024 becomes 02/29/2024. An incomplete one is passed on as typed.
    onChange(date ? toDateSegments(date) : typed)
  }
  // A slash lights up once a segment beside it is full, so a month of 05 is enough for the first
  // one.
  const renderSeparator = (isHighlighted: boolean) => (
    <span className={classNames(styles.separator, isHighlighted && styles.highlighted)} aria-hidden>
      /
    </span>
  )
  // The three inputs must share this parent, because a full segment looks there for the next input
  // to focus.
  return (
    <div className={classNames(styles.frame, isActive && styles.active)}>
      <DateTimeSegmentInput
        rule={DATE_TIME_SEGMENT_RULES.month}
        aria-label={t('dateTimeRangeModal.monthLabel', { label })}
        placeholder={placeholders?.month ?? t('form.placeholder.dateMonth')}
        required={hasInput}
        value={month}
        onChange={text => change({ month: text })}
      />
      {renderSeparator(month.length === 2 || day.length === 2)}
      <DateTimeSegmentInput
        rule={DATE_TIME_SEGMENT_RULES.day}
        aria-label={t('dateTimeRangeModal.dayLabel', { label })}
        placeholder={placeholders?.day ?? t('form.placeholder.dateDay')}
        required={hasInput}
        value={day}
        onChange={text => change({ day: text })}
      />
      {renderSeparator(day.length === 2 || year.length === 4)}
      <DateTimeSegmentInput
        rule={DATE_TIME_SEGMENT_RULES.year}
        aria-label={t('dateTimeRangeModal.yearLabel', { label })}
        placeholder={placeholders?.year ?? t('form.placeholder.dateYear')}
        required={hasInput}
        value={year}
        onChange={text => change({ year: text })}
      />
    </div>
  )
}
