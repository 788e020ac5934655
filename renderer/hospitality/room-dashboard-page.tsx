import { HotelEmergencyCallHistory } from './calls/emergency-call-history'
import { HotelIncomingCallHistory } from './calls/incoming-call-history'
import { useCurrentHotel } from './records/use-current-hotel'
import { RoomBoard } from './room-board/room-board'
import styles from './room-dashboard-page.module.css'

/** The dashboard for the front desk and housekeeping: the rooms, incoming calls and emergency calls. */
export function RoomDashboardPage({ timeZone }: { timeZone: string }) {
  const hotel = useCurrentHotel(timeZone)
  if (!hotel) return null
  return (
    <div className={styles.page}>
      <div className={styles.calls}>
        <HotelIncomingCallHistory hotel={hotel} />
        <HotelEmergencyCallHistory hotel={hotel} />
      </div>
      <RoomBoard hotel={hotel} />
    </div>
  )
}
