import { useCurrentHotel } from './records/use-current-hotel'
import { BulkWakeupScheduler } from './wakeup-scheduler/wakeup-scheduler'

/** The page that schedules wake-up calls for many rooms, such as those of a tour group. */
export function WakeupSchedulerPage({ timeZone }: { timeZone: string }) {
  const hotel = useCurrentHotel(timeZone)
  return hotel && <BulkWakeupScheduler hotel={hotel} />
}
