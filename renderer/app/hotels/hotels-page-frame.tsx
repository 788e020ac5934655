import { useTranslation } from 'react-i18next'
import { Navigate, NavLink, Outlet } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { isHospitalityPbx } from '@/core/session/hospitality'
import { useUserSession } from '@/core/session/use-user-session'
import { useHotelPermissions } from '@/hospitality/hotel-permissions'
import styles from './hotels-page-frame.module.css'

/** Wraps the hotel pages and links to those that the user may open. */
export function HotelsPageFrame() {
  const { t } = useTranslation()
  const isHotel = useUserSession(session => isHospitalityPbx(session.pbx))
  const { permissions, hasAnyAccess } = useHotelPermissions()
  if (!isHotel || !hasAnyAccess) return <Navigate to={AppRoute.CALLS} replace />
  return (
    <div className={styles.area}>
      <nav className={styles.links} aria-label={t('nav.hotels')}>
        {permissions.canViewDashboard && (
          <HotelNavLink to={AppRoute.HOTELS} label={t('hotels.nav.dashboard')} end />
        )}
        {permissions.canViewSettings && (
          <HotelNavLink to={AppRoute.HOTELS_SETTINGS} label={t('hotels.nav.settings')} />
        )}
        {permissions.canViewScheduler && (
          <HotelNavLink to={AppRoute.HOTELS_WAKEUP} label={t('hotels.nav.wakeupScheduling')} />
        )}
        {permissions.canViewHistory && (
          <HotelNavLink to={AppRoute.HOTELS_WAKEUP_HISTORY} label={t('hotels.nav.wakeupHistory')} />
        )}
      </nav>
      <Outlet />
    </div>
  )
}

interface HotelNavLinkProps {
  to: string
  label: string
  /** Marks the link as current only on this exact address, not on those below it. */
  end?: boolean
}

function HotelNavLink({ to, label, end = false }: HotelNavLinkProps) {
  return (
    <NavLink to={to} end={end} className={styles.link ?? ''}>
      {label}
    </NavLink>
  )
}
