// The groups of the navigation: reports for administrators, and the pages of a hotel.
import { useAtom } from 'jotai'
import { BedDouble, ChartColumn } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AppRoute } from '@/core/page/app-route'
import { useHotelPermissions } from '@/hospitality/hotel-permissions'
import { isNavPathActive } from '../nav-path'
import { hotelsNavExpandedAtom, reportingNavExpandedAtom } from '../nav-state'
import { NavigationGroup } from './navigation-group'

interface PageGroupProps {
  isCollapsed: boolean
  pathname: string
  onNavigate: (path: string) => void
}

interface DashboardsNavigationGroupProps extends PageGroupProps {
  /** Whether there is a call center to report on. */
  callCenterEnabled: boolean
}

export function DashboardsNavigationGroup({
  isCollapsed,
  pathname,
  callCenterEnabled,
  onNavigate,
}: DashboardsNavigationGroupProps) {
  const { t } = useTranslation()
  const [isExpanded, setIsExpanded] = useAtom(reportingNavExpandedAtom)
  const entries = [
    ...(callCenterEnabled
      ? [
          { id: 'queue-dashboard', label: t('dashboardsPage.item.queueDashboard') },
          { id: 'agent-status', label: t('dashboardsPage.item.agentStatus') },
          { id: 'event-log', label: t('dashboardsPage.item.eventLog') },
        ]
      : []),
    { id: 'inbound-answer-rate', label: t('dashboardsPage.item.inboundAnswerRate') },
    { id: 'number-comparison', label: t('dashboardsPage.item.numberComparison') },
    { id: 'extension-comparison', label: t('dashboardsPage.item.extensionComparison') },
  ]
  return (
    <NavigationGroup
      title={t('nav.reporting')}
      icon={ChartColumn}
      isCollapsed={isCollapsed}
      isExpanded={isExpanded}
      isAnyChildActive={isNavPathActive(pathname, AppRoute.REPORTING)}
      entries={entries.map(entry => ({ ...entry, path: `${AppRoute.REPORTING}/${entry.id}` }))}
      activeChildPath={pathname}
      onToggleExpand={() => setIsExpanded(!isExpanded)}
      onChildClick={onNavigate}
    />
  )
}

export function HotelsNavigationGroup({ isCollapsed, pathname, onNavigate }: PageGroupProps) {
  const { t } = useTranslation()
  const [isExpanded, setIsExpanded] = useAtom(hotelsNavExpandedAtom)
  const { permissions } = useHotelPermissions()
  const pages = [
    {
      id: 'hotels-dashboard',
      label: t('hotels.nav.dashboard'),
      path: AppRoute.HOTELS,
      isShown: permissions.canViewDashboard,
    },
    {
      id: 'hotels-settings',
      label: t('hotels.nav.settings'),
      path: AppRoute.HOTELS_SETTINGS,
      isShown: permissions.canViewSettings,
    },
    {
      id: 'hotels-wakeup-scheduling',
      label: t('hotels.nav.wakeupScheduling'),
      path: AppRoute.HOTELS_WAKEUP,
      isShown: permissions.canViewScheduler,
    },
    {
      id: 'hotels-wakeup-history',
      label: t('hotels.nav.wakeupHistory'),
      path: AppRoute.HOTELS_WAKEUP_HISTORY,
      isShown: permissions.canViewHistory,
    },
  ]
  return (
    <NavigationGroup
      title={t('nav.hotels')}
      icon={BedDouble}
      isCollapsed={isCollapsed}
      isExpanded={isExpanded}
      isAnyChildActive={isNavPathActive(pathname, AppRoute.HOTELS)}
      entries={pages.filter(page => page.isShown)}
      activeChildPath={pathname}
      onToggleExpand={() => setIsExpanded(!isExpanded)}
      onChildClick={onNavigate}
    />
  )
}
