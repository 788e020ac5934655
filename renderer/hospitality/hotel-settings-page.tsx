/*
 * Lays out the hotel settings for the PBX of the session: the daily room reset and, unless
 * `showActivation` is false, the section that marks lines as rooms. Without a PBX it renders
 * nothing.
 */
import { useUserSession } from '@/core/session/use-user-session'
import { useHotelPermissions } from './hotel-permissions'
import styles from './hotel-settings-page.module.css'
import { MarkLinesAsRoomsSection } from './room-line-selection/mark-lines-as-rooms-section'
import { DailyRoomResetSection } from './room-reset/room-reset'

/** The page with the settings of the hotel, for administrators. */
export function HotelSettingsPage({ showActivation = true }) {
  const pbx = useUserSession(session => session.pbx)
  // Has to stay above the early return, since React needs the same hooks in each render.
  const { permissions } = useHotelPermissions()
  if (!pbx) return null
  // The two sections follow different permissions: saving the reset needs
  // `canThumbDownloadSettings`, marking lines needs `canEditSettings`.
  return (
    <div className={styles.page}>
      <DailyRoomResetSection pbx={pbx} maySave={permissions.canThumbDownloadSettings} />
      {showActivation && <MarkLinesAsRoomsSection pbx={pbx} mayEdit={permissions.canEditSettings} />}
    </div>
  )
}
