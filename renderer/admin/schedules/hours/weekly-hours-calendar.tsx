/*
 * Draws the weekly hours as blocks in a grid of seven columns and turns pointer gestures into new,
 * moved, resized or deleted hours. Pressing the grid, a block or its edge starts a drag, moving
 * updates its target, and releasing either opens the creation dialog or sends the changed times to
 * the parent. The blocks are computed on each render from the stored slots, the running drag and
 * the times of pending requests. Creating and deleting wait for a confirmation, while moving and
 * resizing don't.
 */
import { X } from 'lucide-react'
import { type PointerEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import type { OpeningHoursTimes } from '../events/opening-hours-changes'
import type { OpeningHoursSlot } from '../events/schedule-event'
import { formatMinuteOfDay, MINUTES_IN_DAY } from '../events/times'
import {
  type CalendarPosition,
  type DraggedSlotPart,
  getCalendarPosition,
  getHoursAfterDrag,
  getHoursBetweenPositions,
  getWeekdayOfColumn,
  toColumn,
} from './calendar-drag'
import { WEEKDAY_TEXT_KEYS } from './weekdays'
import type { WeeklyHoursEditorProps } from './weekly-hours'
import styles from './weekly-hours-calendar.module.css'

/** Opening hours of at least this length have room for a second line. */
const MIN_MINUTES_FOR_NAME = 105
/** A click in which the pointer moves less than this many pixels isn't a drag. */
const MIN_DRAG_DISTANCE = 5
const HOURS = Array.from({ length: 24 }, (_, hour) => hour)

interface Drag {
  /** Where the pointer was pressed, in pixels. */
  pressedAt: { x: number; y: number }
  /**
   * The quarter under the pointer when it was pressed. It stays fixed, so each preview is computed
   * from the original hours and offsets don't add up.
   */
  from: CalendarPosition
  to: CalendarPosition
  /** The opening hours that the user moves or resizes. Omitted while the user selects new ones. */
  slot?: OpeningHoursSlot
  mode: DraggedSlotPart
}

/** A calendar from Monday, for use with a pointer. `WeeklyHoursTable` allows the same changes by keyboard. */
export function WeeklyHoursCalendar({
  slots,
  canDelete,
  onCreate,
  onChange,
  onDelete,
}: WeeklyHoursEditorProps) {
  const { t } = useTranslation()
  const grid = useRef<HTMLDivElement>(null)
  const [drag, setDrag] = useState<Drag>()
  // Moved hours are shown at their new position while the request is pending.
  const [pendingTimes, setPendingTimes] = useState<ReadonlyMap<string, OpeningHoursTimes>>(new Map())
  // Hours that wait for confirmation, one entry per day. The creation dialog is open as long as
  // this is set.
  const [newHours, setNewHours] = useState<OpeningHoursTimes[]>()
  const [isCreating, setIsCreating] = useState(false)
  const [slotToDelete, setSlotToDelete] = useState<OpeningHoursSlot>()
  // The next element to focus, because the pressed button disappears with its hours.
  const nextFocus = useRef<HTMLElement>(null)

  const startDrag = (event: PointerEvent, slot?: OpeningHoursSlot, mode: DraggedSlotPart = 'whole') => {
    if (event.button !== 0 || !grid.current) return
    // An edge lies within a block, and a block within the grid, and all three start a drag.
    // Without this line the outer handlers would run afterwards and replace a resize by a move,
    // and then by a selection.
    event.stopPropagation()
    // The grid keeps receiving the moves and the release when the pointer leaves it.
    // `getCalendarPosition` limits such positions to the outer columns and quarters.
    grid.current.setPointerCapture(event.pointerId)
    const pressedAt = { x: event.clientX, y: event.clientY }
    const position = getCalendarPosition(pressedAt, grid.current.getBoundingClientRect())
    setDrag({ pressedAt, from: position, to: position, mode, ...(slot && { slot }) })
  }
  const updateDrag = (event: PointerEvent) => {
    if (!drag || !grid.current) return
    const { pressedAt, from } = drag
    // The distance is measured from the pressed point, not along the path. A pointer 3 pixels
    // right of it and 4 below is 5 away, which is a drag, but returning closer makes it a click
    // again.
    const isClick = Math.hypot(event.clientX - pressedAt.x, event.clientY - pressedAt.y) < MIN_DRAG_DISTANCE
    const to = isClick
      ? from
      : getCalendarPosition({ x: event.clientX, y: event.clientY }, grid.current.getBoundingClientRect())
    if (to.column !== drag.to.column || to.minute !== drag.to.minute) setDrag({ ...drag, to })
  }
  const finishDrag = async () => {
    if (!drag) return
    setDrag(undefined)
    const { from, to, slot, mode } = drag
    // A click selects a single quarter, because both positions are included: pressing at 600 gives
    // 600 to 615.
    if (!slot) return setNewHours(getHoursBetweenPositions(from, to))
    const times = getHoursAfterDrag(slot, mode, from, to)
    if (times.day === slot.day && times.start === slot.start && times.end === slot.end) return
    // Set before waiting, together with the end of the drag, so that the block doesn't jump back
    // to its stored position in between.
    setPendingTimes(current => new Map(current).set(slot.id, times))
    await onChange(slot, times)
    // Compares the object and not its values: if the same block was moved again meanwhile, the map
    // holds newer times, which must stay until their own request ends. A change that wasn't saved
    // is removed too, which brings the stored times back.
    setPendingTimes(current => new Map([...current].filter(([, latest]) => latest !== times)))
  }
  const create = async () => {
    setIsCreating(true)
    // Hours over several days need one call per day. The calls run one after another, and the
    // marked hours stay visible until the last one ends.
    for (const times of newHours ?? []) await onCreate(times)
    setIsCreating(false)
    setNewHours(undefined)
  }

  const shownSlots = slots.map(slot => {
    if (drag?.slot?.id === slot.id) {
      return { ...slot, ...getHoursAfterDrag(drag.slot, drag.mode, drag.from, drag.to) }
    }
    return { ...slot, ...pendingTimes.get(slot.id) }
  })
  const highlightedHours =
    newHours ?? (drag && !drag.slot ? getHoursBetweenPositions(drag.from, drag.to) : [])
  return (
    <div className={styles.calendar}>
      <div className={styles.days}>
        {HOURS.slice(0, 7).map(column => (
          <span key={column}>
            {t(`schedule.common.weekdayShort.${getDayKey(getWeekdayOfColumn(column))}`)}
          </span>
        ))}
      </div>
      <div className={styles.body}>
        <div className={styles.hours} aria-hidden>
          {HOURS.map(hour => (
            <span key={hour}>{formatMinuteOfDay(hour * 60).replace(':00', '')}</span>
          ))}
        </div>
        <div
          ref={grid}
          className={styles.grid}
          onPointerDown={event => startDrag(event)}
          onPointerMove={updateDrag}
          onPointerUp={finishDrag}
          onPointerCancel={() => setDrag(undefined)}
        >
          {highlightedHours.map(times => (
            <div key={times.day} className={styles.marked} style={toStyle(times)} />
          ))}
          {shownSlots.map(slot => {
            const time = `${formatMinuteOfDay(slot.start, 'short')} - ${formatMinuteOfDay(slot.end, 'short')}`
            const day = t(`schedule.common.weekdayLong.${getDayKey(slot.day)}`)
            return (
              <section
                key={slot.id}
                aria-label={`${day} ${time}`}
                className={styles.slot}
                style={toStyle(slot)}
                onPointerDown={event => startDrag(event, slot)}
              >
                <span className={styles.edge} onPointerDown={event => startDrag(event, slot, 'start')} />
                <strong>{time}</strong>
                {slot.end - slot.start >= MIN_MINUTES_FOR_NAME && (
                  <span>{/^(open)?$/i.test(slot.summary) ? t('schedule.status.open') : slot.summary}</span>
                )}
                {canDelete && (
                  <button
                    type="button"
                    className={styles.delete}
                    aria-label={t('schedule.weeklyHours.calendar.deleteEventLabel', { day, time })}
                    onPointerDown={event => event.stopPropagation()}
                    onClick={() => {
                      // Forgets the choice of an earlier deletion, so that cancelling doesn't use
                      // it.
                      nextFocus.current = null
                      setSlotToDelete(slot)
                    }}
                  >
                    <X size={12} aria-hidden />
                  </button>
                )}
                <span
                  className={styles.edge}
                  data-end
                  onPointerDown={event => startDrag(event, slot, 'end')}
                />
              </section>
            )
          })}
        </div>
      </div>
      <ConfirmDialog
        open={newHours !== undefined}
        title={t('schedule.weeklyHours.calendar.confirmCreateTitle')}
        message={t('schedule.weeklyHours.calendar.confirmCreateDescription')}
        confirmLabel={t('schedule.common.create')}
        cancelLabel={t('schedule.common.cancel')}
        isLoading={isCreating}
        onClose={() => setNewHours(undefined)}
        onConfirm={create}
      />
      <ConfirmDialog
        open={slotToDelete !== undefined}
        isDestructive
        title={t('schedule.weeklyHours.calendar.confirmDeleteTitle')}
        message={t('schedule.modal.deleteConfirmation.defaultBodyWithoutItem')}
        confirmLabel={t('schedule.modal.deleteConfirmation.confirm')}
        cancelLabel={t('schedule.modal.deleteConfirmation.cancel')}
        finalFocusEl={() => nextFocus.current}
        onClose={() => setSlotToDelete(undefined)}
        onConfirm={() => {
          if (slotToDelete) {
            // The elements are in the order of `shownSlots`, so an index in one fits the other.
            // They are read before the deletion can remove the block.
            const slotElements = [...(grid.current?.querySelectorAll('section') ?? [])]
            const index = shownSlots.findIndex(({ id }) => id === slotToDelete.id)
            // Prefers the block after the deleted one, then the one before it. Of three blocks,
            // deleting index 2 picks the button of index 1, and deleting a sole block leaves null.
            nextFocus.current =
              (slotElements[index + 1] ?? slotElements[index - 1])?.querySelector('button') ?? null
            void onDelete([slotToDelete])
          }
          setSlotToDelete(undefined)
        }}
      />
    </div>
  )
}

function getDayKey(day: number) {
  return WEEKDAY_TEXT_KEYS[day]?.short ?? 'sun'
}

/**
 * Places hours as shares of the grid. Tuesday from 540 to 1020 is in column 1, so it gets about
 * 14.3% from the left, 37.5% from the top and 33.3% in height.
 */
function toStyle({ day, start, end }: OpeningHoursTimes) {
  return {
    left: `${(toColumn(day) / 7) * 100}%`,
    top: `${(start / MINUTES_IN_DAY) * 100}%`,
    height: `${((end - start) / MINUTES_IN_DAY) * 100}%`,
  }
}
