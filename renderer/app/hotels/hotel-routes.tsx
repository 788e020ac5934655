// The hotel pages by their addresses: who may enter, and in whose time they are written.
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate, useLocation } from 'react-router'
import { useUserSession } from '@/core/session/use-user-state'
import { usePbxTimeZone } from '@/core/settings/system-settings'
import { type HotelAccessKind, useHotelPermissions } from '@/hospitality/hotel-permissions'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { NotBuiltPage } from '../not-built/not-built-page'
import { resolveHotelRedirect } from './hotel-redirect'
import styles from './hotel-routes.module.css'

export function HotelsDashboardRoute() {
  return (
    <HotelAccessGuard requiredAccess="dashboard">
      <InPbxTimeZone>{() => <NotBuiltPage />}</InPbxTimeZone>
    </HotelAccessGuard>
  )
}

export function HotelSettingsRoute() {
  return (
    <HotelAccessGuard requiredAccess="settings">
      <NotBuiltPage />
    </HotelAccessGuard>
  )
}

export function HotelsWakeupRoute() {
  return (
    <HotelAccessGuard requiredAccess="wakeup">
      <InPbxTimeZone>{() => <NotBuiltPage />}</InPbxTimeZone>
    </HotelAccessGuard>
  )
}

export function HotelsWakeupHistoryRoute() {
  return (
    <HotelAccessGuard requiredAccess="history">
      <InPbxTimeZone>{() => <NotBuiltPage />}</InPbxTimeZone>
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

/** Rooms are woken by the clock of the hotel, not by that of whoever looks at the page. */
function InPbxTimeZone({ children }: { children: (pbxTimeZone: string) => ReactNode }) {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const { pbxTimeZone, isLoading } = usePbxTimeZone(pbxId)
  if (isLoading) return <LoadingState title="" ariaLabel={t('hotels.common.loading')} />
  if (!pbxTimeZone) {
    const message = 'Could not load PBX timezone. Check system settings for this PBX.'
    return (
      <p role="alert" className={styles.error}>
        {t('hotels.errors.loadTimezone', message)}
      </p>
    )
  }
  return children(pbxTimeZone)
}
