// Only administrators see the reports and call center screens. The latter also need a PBX with agent statuses.
import { useTranslation } from 'react-i18next'
import { Navigate, Outlet } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { useHasRole } from '@/core/session/use-has-role'
import { useUserSession } from '@/core/session/use-user-session'
import { CenteredMessage } from '@/ui/text/centered-message'

export function ReportingRouteGuard() {
  const { t } = useTranslation()
  const isReady = useUserSession(session => Boolean(session.userRoles && session.pbxId))
  const isAdmin = useHasRole()('admin')
  if (!isReady) return <CenteredMessage message={t('dashboards.gettingPbx')} />
  return isAdmin ? <Outlet /> : <Navigate to={AppRoute.HOME} replace />
}

/** Wraps the screens that show agents and queues. */
export function CallCenterRouteGuard() {
  const { t } = useTranslation()
  return useHasCallCenter() ? <Outlet /> : <CenteredMessage message={t('dashboards.noDataAvailable')} />
}

export function ReportingStartRedirect() {
  return <Navigate to={useHasCallCenter() ? 'queue-dashboard' : 'inbound-answer-rate'} replace />
}

function useHasCallCenter(): boolean {
  const hasAgents = useUserSession(session => Boolean(session.agentStatusesEnabled))
  return useHasRole()('admin') && hasAgents
}
