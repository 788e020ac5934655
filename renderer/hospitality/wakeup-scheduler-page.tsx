import { useHotel } from './records/use-hotel'
import { WakeupScheduler } from './wakeup-scheduler/wakeup-scheduler'

/** Wakes a whole tour group. */
export function WakeupSchedulerPage({ timeZone }: { timeZone: string }) {
  const hotel = useHotel(timeZone)
  return hotel && <WakeupScheduler hotel={hotel} />
}
