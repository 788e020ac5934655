/*
 * Shows a dialog in which the user types a range, or for whole days also picks it in a calendar,
 * and hands it to the page. The texts of the fields are kept in a draft, and the range, the check
 * of its order and the calendar's value are derived from it on each render. Fields and calendar
 * both write to that draft. Enter and the button submit the same form, so the browser checks the
 * segments first. After that the page gets the range, and then the request to close.
 */
import { useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { getToday } from '@/core/formats/dates'
import { useKeyPress } from '@/core/keyboard/key-press'
import { isInOpenPopup } from '@/core/keyboard/key-target'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import { ModalDialog } from '../dialog/modal-dialog'
import { classNames } from '../theme/class-names'
import { isRangeEndNext } from './calendar/months'
import { RangeCalendar } from './calendar/range-calendar'
import { DATE_RANGE_PRESETS, type DateTimeRange, isReversed } from './date-range-presets'
import styles from './date-time-range-modal.module.css'
import { DateInput } from './fields/date-input'
import { DateTimeSection } from './fields/date-time-section'
import { type DateRangeBoundDraft, getCompleteDateRangeBounds, toDateRangeDraft } from './fields/range-draft'
import { type DateSegments, isDateComplete, type TimeSegments, toDateSegments } from './fields/segments'
import { TimeInput } from './fields/time-input'

/** Elements that handle the Enter key themselves. */
const DATE_RANGE_FOCUSABLE_SELECTOR = 'button, a[href], [role="button"], textarea'

export interface DateTimeRangeModalProps {
  isOpen: boolean
  dateTimeRange: DateTimeRange | undefined
  /** Whether the range consists of whole days. They can be typed or selected in a calendar. */
  dateOnly?: boolean
  /** The time zone of the range. The default is that of this computer. */
  timeZone?: string | undefined
  /** Shown instead of the translated placeholders. */
  placeholders?: Record<keyof (DateSegments & TimeSegments), string>
  appearance?: 'app' | 'report'
  onClose: () => void
  /**
   * Called after the fields were emptied. The page's range is unchanged until the user sets the
   * empty one.
   */
  onClear?: () => void
  /**
   * A bound without a complete date is undefined. If all date fields are empty, both bounds are.
   */
  onSet: (range: DateTimeRange) => void
}

export function DateTimeRangeModal({
  isOpen,
  dateTimeRange,
  dateOnly = false,
  timeZone,
  placeholders,
  appearance = 'app',
  onClose,
  onClear,
  onSet,
}: DateTimeRangeModalProps) {
  const { t } = useTranslation()
  // The submit button is in the footer, outside the form element, and refers to the form by this
  // id.
  const formId = useId()
  const form = useRef<HTMLFormElement>(null)
  const [draft, setDraft] = useState(() => toDateRangeDraft(dateTimeRange ?? {}))
  const [pageRange, setPageRange] = useState(dateTimeRange)
  // Another range from the page replaces the draft, while an equal one in a new object keeps what
  // the user has typed. An undefined range leaves the draft alone too. The state is set during
  // rendering, so `pageRange` must be updated as well, or the condition would stay true and
  // rendering would not end.
  if (dateTimeRange && !DATE_RANGE_PRESETS.areEqual(dateTimeRange, pageRange)) {
    setPageRange(dateTimeRange)
    setDraft(toDateRangeDraft(dateTimeRange))
  }
  // A half-typed date gives no bound, so it can't make the range reversed.
  const range = getCompleteDateRangeBounds(draft, dateOnly)
  const reversed = isReversed(range)

  const submit = () => {
    // `requestSubmit` below doesn't need the submit button, so disabling that button is not enough
    // to stop a reversed range.
    if (reversed) return
    onSet(range)
    onClose()
  }
  // Lets Enter set the range from anywhere in the dialog that contains this form. Buttons, links
  // and text areas are left out, because there Enter has its own effect.
  useKeyPress({
    filter: event =>
      isOpen &&
      event.key === 'Enter' &&
      // The user may still hold down the key that opened the dialog.
      !(event.repeat || event.isComposing || event.defaultPrevented || isInOpenPopup(event)) &&
      event.target instanceof Element &&
      event.target.closest('[role="dialog"]')?.contains(form.current) === true &&
      event.target.closest(DATE_RANGE_FOCUSABLE_SELECTOR) === null,
    onPress: event => {
      // Keeps the browser from submitting the form for the same key press too.
      event.preventDefault()
      // Unlike `submit()`, this runs the validation and `onSubmit`.
      form.current?.requestSubmit()
    },
  })

  const renderBound = (bound: 'after' | 'before', label: string) => {
    // The time stays in the draft while its date is incomplete and its input disabled, so it
    // counts again once the date is complete.
    const { date, time } = draft[bound]
    // Merges into the latest draft, not the rendered one, so two changes in a row don't undo each
    // other.
    const change = (part: Partial<DateRangeBoundDraft>) =>
      setDraft(current => ({ ...current, [bound]: { ...current[bound], ...part } }))
    return (
      <DateTimeSection label={label} optionalText={t('dateTimeRangeModal.optional').trim()}>
        <DateInput
          label={label}
          value={date}
          placeholders={placeholders}
          isActive={dateOnly && isRangeEndNext(range) === (bound === 'before')}
          onChange={value => change({ date: value })}
        />
        {!dateOnly && (
          <TimeInput
            label={label}
            value={time}
            placeholders={placeholders}
            disabled={!isDateComplete(date)}
            onChange={value => change({ time: value })}
          />
        )}
      </DateTimeSection>
    )
  }
  return (
    <ModalDialog
      open={isOpen}
      onClose={onClose}
      title={t('dateTimeRangeModal.selectDateRange')}
      appearance={appearance}
      size={dateOnly ? 'lg' : 'sm'}
      footer={
        <>
          <VantriButton
            variant={ButtonVariant.Default_100}
            appearance={appearance}
            onClick={() => {
              // `pageRange` is not reset. It still equals the page's range, so that range is not
              // copied back into the emptied fields.
              setDraft(toDateRangeDraft({}))
              onClear?.()
            }}
          >
            {t('dateTimeRangeModal.clearButton')}
          </VantriButton>
          <VantriButton type="submit" form={formId} appearance={appearance} disabled={reversed}>
            {t('dateTimeRangeModal.setDateRangeButton')}
          </VantriButton>
        </>
      }
    >
      <form
        ref={form}
        id={formId}
        className={classNames(styles.form, dateOnly && styles.sideBySide)}
        onSubmit={event => {
          event.preventDefault()
          submit()
        }}
      >
        {renderBound('after', t('dateTimeRangeModal.after').trim())}
        {renderBound('before', t('dateTimeRangeModal.before').trim())}
        {dateOnly && (
          <RangeCalendar
            value={range}
            today={getToday(timeZone)}
            onChange={({ after, before }) =>
              setDraft(({ after: { time } }) => ({
                after: { date: toDateSegments(after), time },
                before: { date: toDateSegments(before), time },
              }))
            }
          />
        )}
        {reversed && (
          <p role="alert" className={styles.reversed}>
            {t('dateTimeRangeModal.reversedRange')}
          </p>
        )}
      </form>
    </ModalDialog>
  )
}
