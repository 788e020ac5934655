import { Navigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { isHospitalityPbx } from '@/core/session/hospitality'
import { useUserSession } from '@/core/session/use-user-session'

/** Redirects to the start page: the rooms in a hotel, the calls everywhere else. */
export function IndexRedirect() {
  const isHotel = useUserSession(session => isHospitalityPbx(session.pbx))
  return <Navigate to={isHotel ? AppRoute.HOTELS : AppRoute.CALLS} replace />
}
