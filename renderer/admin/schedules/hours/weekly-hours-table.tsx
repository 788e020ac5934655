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

const QUARTERS = Array.from({ length: MINUTES_IN_DAY / QUARTER + 1 }, (_, index) => index * QUARTER)

/** A row for each weekday, with the hours of the day below each other. */
export function WeeklyHoursTable({ slots, canDelete, onCreate, onChange, onDelete }: WeeklyHoursEditorProps) {
  const { t } = useTranslation()
  // Selected times are shown while their request is pending. Afterwards the stored ones are shown.
  const [chosen, setChosen] = useState<ReadonlyMap<string, Pick<OpeningHoursSlot, 'start' | 'end'>>>(
    new Map(),
  )
  // Kept after the dialog closes, so that its text stays during the closing animation.
  const [toDelete, setToDelete] = useState<{ ids: string[]; day: number; message: string }>()
  const [isDeleting, setIsDeleting] = useState(false)
  const rows = useRef<HTMLUListElement>(null)
  // The next element to focus, because the pressed button disappears with its hours.
  const nextFocus = useRef<HTMLElement>(null)
  const askToDelete = (slots: readonly OpeningHoursSlot[], day: number, message: string) => {
    nextFocus.current = null
    setToDelete({ ids: slots.map(({ id }) => id), day, message })
    setIsDeleting(true)
  }
  const shown = slots.map(slot => ({ ...slot, ...chosen.get(slot.id) }))

  const change = async (slot: OpeningHoursSlot, times: Partial<Pick<OpeningHoursSlot, 'start' | 'end'>>) => {
    const next = { start: slot.start, end: slot.end, ...times }
    setChosen(current => new Map(current).set(slot.id, next))
    if (next.start < next.end) await onChange(slot, { day: slot.day, ...next })
    // Times that were selected later are kept, because their own request is pending.
    setChosen(current => new Map([...current].filter(([, times]) => times !== next)))
  }
  // Ignores a second click while the hours of the first are being created.
  const adding = useRef(new Set<number>())
  const add = async (day: number, proposed: ReturnType<typeof findNextWeeklySlot>) => {
    if (!proposed || adding.current.has(day)) return
    adding.current.add(day)
    await onCreate({ day, ...proposed })
    adding.current.delete(day)
  }
  return (
    <ul ref={rows} className={styles.table}>
      {WEEKDAY_TEXT_KEYS.map(({ table }, day) => {
        const name = t(`schedule.weeklyHours.table.days.${table}`)
        const ofDay = shown.filter(slot => slot.day === day).sort((one, other) => one.start - other.start)
        const proposed = findNextWeeklySlot(ofDay)
        const isOpen = ofDay.length > 0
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
                  ? askToDelete(
                      ofDay,
                      day,
                      t('schedule.weeklyHours.table.confirmDeleteDayDescription', { day: name }),
                    )
                  : add(day, proposed)
              }
            >
              {name}
            </Switch>
            <div className={styles.slots}>
              {!isOpen && (
                <span className={styles.none}>{t('schedule.weeklyHours.table.slot.unavailable')}</span>
              )}
              {ofDay.map((slot, index) => {
                const before = ofDay[index - 1]
                const after = ofDay[index + 1]
                const numbered = index > 0 ? 'Numbered' : ''
                const names = { day: name, number: index + 1 }
                return (
                  <div key={slot.id} className={styles.slot}>
                    <TimeChoice
                      label={t(`schedule.weeklyHours.table.slot.startTimeLabel${numbered}`, names)}
                      value={slot.start}
                      choices={QUARTERS.filter(
                        time =>
                          time < slot.end &&
                          time >= (before?.end ?? 0) &&
                          time < (after?.start ?? MINUTES_IN_DAY),
                      )}
                      onChoose={start => change(slot, { start })}
                    />
                    <span aria-hidden>–</span>
                    <TimeChoice
                      label={t(`schedule.weeklyHours.table.slot.endTimeLabel${numbered}`, names)}
                      value={slot.end}
                      choices={QUARTERS.filter(
                        time => time > slot.start && time <= (after?.start ?? MINUTES_IN_DAY),
                      )}
                      onChoose={end => change(slot, { end })}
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
                          askToDelete(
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
              disabled={!proposed}
              onClick={() => add(day, proposed)}
            />
          </li>
        )
      })}
      <ConfirmDialog
        open={isDeleting}
        isDestructive
        title={t('schedule.weeklyHours.table.confirmDeleteSlotTitle')}
        message={toDelete?.message}
        confirmLabel={t('schedule.modal.deleteConfirmation.confirm')}
        cancelLabel={t('schedule.modal.deleteConfirmation.cancel')}
        finalFocusEl={() => nextFocus.current}
        onClose={() => setIsDeleting(false)}
        onConfirm={() => {
          if (toDelete) {
            nextFocus.current = rows.current?.children[toDelete.day]?.querySelector('input') ?? null
            void onDelete(toDelete.ids)
          }
          setIsDeleting(false)
        }}
      />
    </ul>
  )
}

interface TimeChoiceProps {
  label: string
  value: number
  choices: readonly number[]
  onChoose: (minutes: number) => void
}

function TimeChoice({ label, value, choices, onChoose }: TimeChoiceProps) {
  // A stored time that isn't on a quarter hour is added to the options.
  const all = choices.includes(value) ? choices : [...choices, value].sort((one, other) => one - other)
  return (
    <Dropdown
      aria-label={`${label}: ${formatMinuteOfDay(value)}`}
      items={all.map(minutes => ({ value: minutes, content: formatMinuteOfDay(minutes) }))}
      selectedValue={value}
      searchable
      onSelect={minutes => minutes !== value && onChoose(minutes)}
    />
  )
}
