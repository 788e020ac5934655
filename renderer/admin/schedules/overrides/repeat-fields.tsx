import { useTranslation } from 'react-i18next'
import { Checkbox } from '@/ui/fields/checkbox'
import { FormField } from '@/ui/fields/form-field'
import { Radio, RadioGroup } from '@/ui/fields/radio'
import { VantriInput } from '@/ui/fields/vantri-input'
import { Dropdown } from '@/ui/select/dropdown'
import { getStartDateParts, type RecurrenceForm, type RecurrenceFrequency } from '../events/recurrence'
import { WEEKDAY_TEXT_KEYS } from '../hours/weekdays'
import { DateInput } from './date-input'
import styles from './overrides.module.css'

interface RecurrenceFieldsProps {
  repeat: RecurrenceForm
  startDate: string
  error: string | undefined
  onChange: (repeat: RecurrenceForm) => void
}

const UNITS = { DAILY: 'days', WEEKLY: 'weeks', MONTHLY: 'months', YEARLY: 'years' } as const

export function RecurrenceFields({ repeat, startDate, error, onChange }: RecurrenceFieldsProps) {
  const { t } = useTranslation()
  const { frequency, interval, pattern, end } = repeat
  const weekdays = repeat.weekdays ?? (startDate ? [getStartDateParts(startDate).weekday] : [])
  const weekdayError = repeat.weekdays?.length === 0 ? error : undefined
  const endError = weekdayError ? undefined : error
  const change = (next: Partial<RecurrenceForm>) => onChange({ ...repeat, ...next })
  const frequencies: { value: RecurrenceFrequency; content: string }[] = [
    { value: 'NONE', content: t('schedule.common.never') },
    { value: 'DAILY', content: t('schedule.common.daily') },
    { value: 'WEEKLY', content: t('schedule.common.weekly') },
    { value: 'MONTHLY', content: t('schedule.common.monthly') },
    { value: 'YEARLY', content: t('schedule.common.yearly') },
  ]
  return (
    <>
      <FormField label={t('schedule.modal.override.repeat')}>
        <Dropdown
          items={frequencies}
          selectedValue={frequency}
          onSelect={next => change({ frequency: next, weekdays: undefined })}
        />
      </FormField>
      {frequency !== 'NONE' && (
        <FormField label={t('schedule.modal.override.repeatEvery')}>
          <div className={styles.counted}>
            <VantriInput
              type="number"
              min={1}
              // The field is empty while the user replaces the number.
              value={interval || ''}
              onChange={event =>
                change({ interval: Math.max(0, Math.floor(event.currentTarget.valueAsNumber) || 0) })
              }
              onBlur={() => interval || change({ interval: 1 })}
            />
            <span>{t(`schedule.modal.override.repeatUnit.${UNITS[frequency]}`)}</span>
          </div>
        </FormField>
      )}
      {frequency === 'WEEKLY' && (
        <fieldset className={styles.group}>
          <legend>{t('schedule.modal.override.repeatOn')}</legend>
          <div className={styles.row}>
            {WEEKDAY_TEXT_KEYS.map(({ short }, day) => (
              <Checkbox
                key={short}
                checked={weekdays.includes(day)}
                aria-invalid={weekdayError !== undefined}
                onCheckedChange={isOn =>
                  change({
                    weekdays: isOn
                      ? [...weekdays, day].sort((one, other) => one - other)
                      : weekdays.filter(other => other !== day),
                  })
                }
              >
                {t(`schedule.common.weekdayShort.${short}`)}
              </Checkbox>
            ))}
          </div>
          {weekdayError && (
            <p role="alert" className={styles.error}>
              {weekdayError}
            </p>
          )}
        </fieldset>
      )}
      {(frequency === 'MONTHLY' || frequency === 'YEARLY') && startDate && (
        <fieldset className={styles.group}>
          <legend>{t('schedule.modal.override.repeatOn')}</legend>
          <RadioGroup
            aria-label={t('schedule.modal.override.repeatOn')}
            value={pattern}
            onValueChange={next =>
              change({ pattern: next === 'NTH_WEEKDAY' ? 'NTH_WEEKDAY' : 'SPECIFIC_DATE' })
            }
          >
            <PatternOptions frequency={frequency} startDate={startDate} />
          </RadioGroup>
        </fieldset>
      )}
      {frequency !== 'NONE' && (
        <div className={styles.row}>
          <FormField label={t('schedule.modal.override.endRepeat')}>
            <Dropdown
              items={[
                { value: 'NEVER' as const, content: t('schedule.common.never') },
                { value: 'AFTER' as const, content: t('schedule.common.after') },
                { value: 'ON_DATE' as const, content: t('schedule.common.onDate') },
              ]}
              selectedValue={end.type}
              onSelect={type =>
                change({
                  end:
                    type === 'AFTER'
                      ? { type, count: 1 }
                      : type === 'ON_DATE'
                        ? { type, date: '' }
                        : { type },
                })
              }
            />
          </FormField>
          {end.type === 'AFTER' && (
            <FormField label={t('schedule.modal.override.occurrences')} error={endError}>
              <VantriInput
                type="number"
                min={1}
                value={end.count || ''}
                onChange={event =>
                  change({
                    end: { type: 'AFTER', count: Math.floor(event.currentTarget.valueAsNumber) || 0 },
                  })
                }
              />
            </FormField>
          )}
          {end.type === 'ON_DATE' && (
            <FormField label={t('schedule.modal.override.endRepeatDateAriaLabel')} error={endError}>
              <DateInput
                min={startDate}
                value={end.date}
                onDateChange={date => change({ end: { type: 'ON_DATE', date } })}
              />
            </FormField>
          )}
        </div>
      )}
    </>
  )
}

/** Weekdays and months are in English in every language, like the ordinals beside them. */
function PatternOptions({ frequency, startDate }: { frequency: 'MONTHLY' | 'YEARLY'; startDate: string }) {
  const { t } = useTranslation()
  const { day, nth } = getStartDateParts(startDate)
  const name = (options: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat('en-US', { ...options, timeZone: 'UTC' }).format(new Date(startDate))
  const weekday = name({ weekday: 'long' })
  const month = name({ month: 'long' })
  const group = frequency === 'MONTHLY' ? 'monthly' : 'yearly'
  return (
    <>
      <Radio value="SPECIFIC_DATE">
        {t(`schedule.modal.override.${group}.specificDate`, { day, suffix: getOrdinalSuffix(day), month })}
      </Radio>
      <Radio value="NTH_WEEKDAY">
        {t(`schedule.modal.override.${group}.nthWeekday`, {
          nth,
          suffix: getOrdinalSuffix(nth),
          weekday,
          month,
        })}
      </Radio>
    </>
  )
}

const ORDINALS = new Intl.PluralRules('en-US', { type: 'ordinal' })
const ORDINAL_SUFFIXES: Partial<Record<Intl.LDMLPluralRule, string>> = { one: 'st', two: 'nd', few: 'rd' }

function getOrdinalSuffix(number: number): string {
  return ORDINAL_SUFFIXES[ORDINALS.select(number)] ?? 'th'
}
