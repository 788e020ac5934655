import { useCurrentHotel } from './records/use-current-hotel'
import { WakeupHistory } from './wakeup-history/wakeup-history'

/** The page with the history of all wake-up calls. */
export function WakeupHistoryPage({ timeZone }: { timeZone: string }) {
  const hotel = useCurrentHotel(timeZone)
  return hotel && <WakeupHistory hotel={hotel} />
}
