/*
 * Lists the weekdays with their hours and lets the user switch days on or off, pick times and add
 * or delete hours. The props hold the stored hours, and selected times are laid over them until
 * their request ends. The rows, the offered times and the suggestion for the next hours derive
 * from this combination, so they react before a change is stored. Changes and additions are sent
 * at once, while a deletion first goes through the dialog that the rows share.
 */
import { Plus, Trash2 } from 'lucide-react'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { Switch } from '@/ui/fields/switch'
import { Dropdown } from '@/ui/select/dropdown'
import type { OpeningHoursSlot } from '../events/schedule-event'
import { formatMinuteOfDay, MINUTES_IN_DAY } from '../events/times'
import { findNextWeeklySlot } from './next-slot'
import { QUARTER, WEEKDAY_TEXT_KEYS } from './weekdays'
import type { WeeklyHoursEditorProps } from './weekly-hours'
import styles from './weekly-hours-table.module.css'

/**
 * From 0 to 1440 in steps of 15, which makes 97 entries. The last one lets hours end at midnight.
 */
const QUARTERS = Array.from({ length: MINUTES_IN_DAY / QUARTER + 1 }, (_, index) => index * QUARTER)

/** A row for each weekday, with the hours of the day below each other. */
export function WeeklyHoursTable({ slots, canDelete, onCreate, onChange, onDelete }: WeeklyHoursEditorProps) {
  const { t } = useTranslation()
  // Selected times are shown while their request is pending. Afterwards the stored ones are shown.
  const [pendingTimes, setPendingTimes] = useState<
    ReadonlyMap<string, Pick<OpeningHoursSlot, 'start' | 'end'>>
  >(new Map())
  // Kept after the dialog closes, so that its text stays during the closing animation.
  const [deletion, setDeletion] = useState<{
    slots: readonly OpeningHoursSlot[]
    /**
     * Also the index of the day's row in the list, which is used to find the next focus.
     */
    day: number
    message: string
  }>()
  const [isDeleting, setIsDeleting] = useState(false)
  const rows = useRef<HTMLUListElement>(null)
  // The next element to focus, because the pressed button disappears with its hours.
  const nextFocus = useRef<HTMLElement>(null)
  const openDeletionDialog = (slots: readonly OpeningHoursSlot[], day: number, message: string) => {
    nextFocus.current = null
    setDeletion({ slots, day, message })
    setIsDeleting(true)
  }
  const shownSlots = slots.map(slot => ({ ...slot, ...pendingTimes.get(slot.id) }))

  // Combines the selected time with the other one as it is shown. If the start of 540 to 1020 is
  // set to 600, and the end to 1080 before that request ends, the second call sends 600 to 1080.
  const change = async (slot: OpeningHoursSlot, times: Partial<Pick<OpeningHoursSlot, 'start' | 'end'>>) => {
    const next = { start: slot.start, end: slot.end, ...times }
    setPendingTimes(current => new Map(current).set(slot.id, next))
    // Empty or reversed hours aren't sent. Their entry is removed right away, and the earlier
    // times remain.
    if (next.start < next.end) await onChange(slot, { day: slot.day, ...next })
    // Times that were selected later are kept, because their own request is pending.
    setPendingTimes(current => new Map([...current].filter(([, times]) => times !== next)))
  }
  // The days whose new hours are being created. A second click is ignored until then.
  const pendingDays = useRef(new Set<number>())
  // The switch and the plus button share this function, so each is also blocked by a request of
  // the other. The lock is a ref, because a second click could come before new state is rendered.
  const add = async (day: number, suggestedHours: ReturnType<typeof findNextWeeklySlot>) => {
    if (!suggestedHours || pendingDays.current.has(day)) return
    pendingDays.current.add(day)
    await onCreate({ day, ...suggestedHours })
    pendingDays.current.delete(day)
  }
  return (
    <ul ref={rows} className={styles.table}>
      {WEEKDAY_TEXT_KEYS.map(({ table }, day) => {
        const name = t(`schedule.weeklyHours.table.days.${table}`)
        // Sorted by start, so that neighbours in the array are neighbours in time. `filter`
        // returns a new array, which `sort` can reorder without touching `shownSlots`.
        const daySlots = shownSlots
          .filter(slot => slot.day === day)
          .sort((one, other) => one.start - other.start)
        // Undefined if there is no room after the last hours, which disables the plus button.
        // Hours up to 1020 give 1080 to 1140. A day without hours gives 540 to 1020, which the
        // switch uses to open it.
        const suggestedHours = findNextWeeklySlot(daySlots)
        // The switch follows the slots, so it stays on until a confirmed deletion reaches the
        // props.
        const isOpen = daySlots.length > 0
        return (
          <li key={table} className={styles.day}>
            <Switch
              checked={isOpen}
              disabled={isOpen && !canDelete}
              aria-label={t(`schedule.weeklyHours.table.toggle.${isOpen ? 'disableDay' : 'enableDay'}`, {
                day: name,
              })}
              onCheckedChange={() =>
                isOpen
                  ? openDeletionDialog(
                      daySlots,
                      day,
                      t('schedule.weeklyHours.table.confirmDeleteDayDescription', { day: name }),
                    )
                  : add(day, suggestedHours)
              }
            >
              {name}
            </Switch>
            <div className={styles.slots}>
              {!isOpen && (
                <span className={styles.none}>{t('schedule.weeklyHours.table.slot.unavailable')}</span>
              )}
              {daySlots.map((slot, index) => {
                // The neighbours limit the offered times, and hours may touch. With 540 to 720 and
                // 780 to 1020, the second start can be 720 to 1005, and the first end 555 to 780.
                // Without a neighbour, the limit is the start or end of the day.
                const before = daySlots[index - 1]
                const after = daySlots[index + 1]
                const keySuffix = index > 0 ? 'Numbered' : ''
                const labelValues = { day: name, number: index + 1 }
                // Only later slots have their own delete button. The first one is deleted by
                // switching off the day, along with all its other hours.
                return (
                  <div key={slot.id} className={styles.slot}>
                    <TimeSelect
                      label={t(`schedule.weeklyHours.table.slot.startTimeLabel${keySuffix}`, labelValues)}
                      value={slot.start}
                      options={QUARTERS.filter(
                        time =>
                          time < slot.end &&
                          time >= (before?.end ?? 0) &&
                          time < (after?.start ?? MINUTES_IN_DAY),
                      )}
                      onSelect={start => change(slot, { start })}
                    />
                    <span aria-hidden>–</span>
                    <TimeSelect
                      label={t(`schedule.weeklyHours.table.slot.endTimeLabel${keySuffix}`, labelValues)}
                      value={slot.end}
                      options={QUARTERS.filter(
                        time => time > slot.start && time <= (after?.start ?? MINUTES_IN_DAY),
                      )}
                      onSelect={end => change(slot, { end })}
                    />
                    {index > 0 && canDelete && (
                      <IconButton
                        actionIcon={Trash2}
                        variant={IconButtonVariant.Destructive_000}
                        size="sm"
                        tooltipText={t('schedule.weeklyHours.table.slot.deleteTitle')}
                        ariaLabel={t('schedule.weeklyHours.table.slot.deleteSlotLabel', {
                          day: name,
                          start: formatMinuteOfDay(slot.start),
                          end: formatMinuteOfDay(slot.end),
                        })}
                        onClick={() =>
                          openDeletionDialog(
                            [slot],
                            day,
                            `${t('schedule.modal.deleteConfirmation.defaultBodyWithItemPrefix')}${t(
                              'schedule.weeklyHours.table.confirmDeleteSlotItem',
                              { day: name },
                            )}${t('schedule.modal.deleteConfirmation.defaultBodyWithItemSuffix')}`,
                          )
                        }
                      />
                    )}
                  </div>
                )
              })}
            </div>
            <IconButton
              actionIcon={Plus}
              variant={IconButtonVariant.Default_100}
              size="sm"
              tooltipText={t('schedule.weeklyHours.table.slot.addTitle')}
              ariaLabel={t('schedule.weeklyHours.table.slot.addDayLabel', { day: name })}
              disabled={!suggestedHours}
              onClick={() => add(day, suggestedHours)}
            />
          </li>
        )
      })}
      <ConfirmDialog
        open={isDeleting}
        isDestructive
        title={t('schedule.weeklyHours.table.confirmDeleteSlotTitle')}
        message={deletion?.message}
        confirmLabel={t('schedule.modal.deleteConfirmation.confirm')}
        cancelLabel={t('schedule.modal.deleteConfirmation.cancel')}
        finalFocusEl={() => nextFocus.current}
        onClose={() => setIsDeleting(false)}
        onConfirm={() => {
          if (deletion) {
            // The row remains when its hours are gone, so its first input can take the focus. The
            // rows come before the dialog in the list and in weekday order, so the day is the
            // index of its row.
            nextFocus.current = rows.current?.children[deletion.day]?.querySelector('input') ?? null
            void onDelete(deletion.slots)
          }
          setIsDeleting(false)
        }}
      />
    </ul>
  )
}

interface TimeSelectProps {
  label: string
  value: number
  options: readonly number[]
  onSelect: (minutes: number) => void
}

/**
 * Offers `options` and the current value, even if it isn't among them: 547 is inserted between 540
 * and 555. The array is copied before sorting, so the caller's one isn't changed. Picking the
 * current value doesn't call `onSelect`, and so sends no request.
 */
function TimeSelect({ label, value, options, onSelect }: TimeSelectProps) {
  // A stored time that isn't on a quarter hour is added to the options.
  const allOptions = options.includes(value) ? options : [...options, value].sort((one, other) => one - other)
  return (
    <Dropdown
      aria-label={`${label}: ${formatMinuteOfDay(value)}`}
      items={allOptions.map(minutes => ({ value: minutes, content: formatMinuteOfDay(minutes) }))}
      selectedValue={value}
      searchable
      onSelect={minutes => minutes !== value && onSelect(minutes)}
    />
  )
}
