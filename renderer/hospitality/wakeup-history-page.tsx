import { useHotel } from './records/use-hotel'
import { WakeupHistory } from './wakeup-history/wakeup-history'

/** Who was woken when, and whether it has worked. */
export function WakeupHistoryPage({ timeZone }: { timeZone: string }) {
  const hotel = useHotel(timeZone)
  return hotel && <WakeupHistory hotel={hotel} />
}
