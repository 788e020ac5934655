import { Plus } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useCurrentDate } from '@/core/page/today'
import { VantriButton } from '@/ui/button/vantri-button'
import { TimeSelect } from '../clock/time-select'
import { UpcomingDaySelect } from '../clock/upcoming-day-select'
import { getWakeupInstantOrShowWarning } from '../clock/wakeup-instant'
import type { CurrentHotel } from '../records/hotel'
import type { Room } from '../records/rooms'
import type { useScheduleWakeup } from '../records/wakeups'
import styles from './wakeup-form.module.css'

interface WakeupFormProps {
  hotel: CurrentHotel
  room: Room
  scheduling: ReturnType<typeof useScheduleWakeup>
  /** Whether any change of the room's wake-up calls is pending. */
  isBusy: boolean
}

const EMPTY_SELECTION = { day: '', time: '' }

export function WakeupForm({ hotel, room, scheduling, isBusy }: WakeupFormProps) {
  const { t } = useTranslation()
  const today = useCurrentDate(hotel.timeZone)
  const [selection, setSelection] = useState(EMPTY_SELECTION)
  // The selected day may be in the past after midnight.
  const day = selection.day < today ? '' : selection.day
  const { time } = selection
  const { canNewQueues } = hotel.permissions
  const isReady = Boolean(day && time) && !isBusy

  const add = (event: FormEvent) => {
    event.preventDefault()
    if (!isReady || !canNewQueues) return
    const at = getWakeupInstantOrShowWarning(t, { day, time, timeZone: hotel.timeZone })
    if (!at) return
    // Keeps the selection if the user has changed it during the request.
    const onSuccess = () => setSelection(now => (now === selection ? EMPTY_SELECTION : now))
    scheduling.mutate({ room, at }, { onSuccess })
  }

  return (
    <form className={styles.form} onSubmit={add}>
      <UpcomingDaySelect
        today={today}
        value={day}
        onChange={next => setSelection({ day: next, time })}
        disabled={!canNewQueues}
      />
      <TimeSelect
        value={time}
        onChange={next => setSelection({ day, time: next })}
        disabled={!canNewQueues}
      />
      {canNewQueues && (
        <VantriButton
          type="submit"
          leftIcon={Plus}
          aria-label={t('hotels.dashboard.wakeupPopover.addAria')}
          disabled={!isReady}
          isLoading={scheduling.isPending}
        />
      )}
    </form>
  )
}
