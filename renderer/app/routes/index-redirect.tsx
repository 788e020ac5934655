import { Navigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'

/** Where the app opens. */
export function IndexRedirect() {
  return <Navigate to={AppRoute.CALLS} replace />
}
