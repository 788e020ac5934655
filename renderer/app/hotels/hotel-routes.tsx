// The routes of the hotel pages. They check the user's permissions, and most of them load the time zone of the PBX.
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate, useLocation } from 'react-router'
import { useUserSession } from '@/core/session/use-user-session'
import { usePbxTimeZone } from '@/core/settings/system-settings'
import { type HotelAccessKind, useHotelPermissions } from '@/hospitality/hotel-permissions'
import { HotelSettingsPage } from '@/hospitality/hotel-settings-page'
import { RoomDashboardPage } from '@/hospitality/room-dashboard-page'
import { WakeupHistoryPage } from '@/hospitality/wakeup-history-page'
import { WakeupSchedulerPage } from '@/hospitality/wakeup-scheduler-page'
import { QueryContent } from '@/ui/placeholder/query-content'
import { resolveHotelRedirect } from './hotel-redirect'
import styles from './hotel-routes.module.css'

export function HotelsDashboardRoute() {
  return (
    <HotelAccessGuard requiredAccess="dashboard">
      <PbxTimeZoneLoader>{timeZone => <RoomDashboardPage timeZone={timeZone} />}</PbxTimeZoneLoader>
    </HotelAccessGuard>
  )
}

export function HotelSettingsRoute() {
  return (
    <HotelAccessGuard requiredAccess="settings">
      <HotelSettingsPage showActivation={false} />
    </HotelAccessGuard>
  )
}

export function HotelsWakeupRoute() {
  return (
    <HotelAccessGuard requiredAccess="wakeup">
      <PbxTimeZoneLoader>{timeZone => <WakeupSchedulerPage timeZone={timeZone} />}</PbxTimeZoneLoader>
    </HotelAccessGuard>
  )
}

export function HotelsWakeupHistoryRoute() {
  return (
    <HotelAccessGuard requiredAccess="history">
      <PbxTimeZoneLoader>{timeZone => <WakeupHistoryPage timeZone={timeZone} />}</PbxTimeZoneLoader>
    </HotelAccessGuard>
  )
}

function HotelAccessGuard({
  requiredAccess,
  children,
}: {
  requiredAccess: HotelAccessKind
  children: ReactNode
}) {
  const pbx = useUserSession(session => session.pbx)
  const { permissions } = useHotelPermissions()
  const { pathname } = useLocation()
  const target = resolveHotelRedirect({ pbx, requiredAccess, permissions, currentPathname: pathname })
  return target ? <Navigate to={target} replace /> : children
}

/** Renders a page with the time zone of the PBX, because wake-up calls follow the hotel's clock. */
function PbxTimeZoneLoader({ children }: { children: (pbxTimeZone: string) => ReactNode }) {
  const { t } = useTranslation()
  const timeZone = usePbxTimeZone(useUserSession(session => session.pbxId))
  return (
    <QueryContent query={timeZone}>
      {pbxTimeZone =>
        pbxTimeZone ? (
          children(pbxTimeZone)
        ) : (
          <p role="alert" className={styles.error}>
            {t(
              'hotels.errors.loadTimezone',
              'Could not load PBX timezone. Check system settings for this PBX.',
            )}
          </p>
        )
      }
    </QueryContent>
  )
}
