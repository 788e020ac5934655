// The groups of the navigation: reports for administrators, and the pages of a hotel.
import { useAtom } from 'jotai'
import { BedDouble, ChartColumn } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AppRoute } from '@/core/page/app-route'
import { useHotelPermissions } from '@/hospitality/hotel-permissions'
import type { IconComponent } from '@/ui/icons/icon-component'
import { isNavPathActive } from '../nav-path'
import { hotelsNavExpandedAtom, reportingNavExpandedAtom } from '../nav-state'
import { NavigationGroup, type PageInNavigationGroup } from './navigation-group'

interface GroupContext {
  isCollapsed: boolean
  pathname: string
  onNavigate: (path: string) => void
}

interface DashboardsNavigationGroupProps extends GroupContext {
  /** Whether to show the pages about agents and queues. */
  callCenterEnabled: boolean
}

export function DashboardsNavigationGroup({ callCenterEnabled, ...context }: DashboardsNavigationGroupProps) {
  const { t } = useTranslation()
  const reports = [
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
    <PageGroup
      {...context}
      title={t('nav.reporting')}
      icon={ChartColumn}
      area={AppRoute.REPORTING}
      expandedAtom={reportingNavExpandedAtom}
      pages={reports.map(report => ({ ...report, path: `${AppRoute.REPORTING}/${report.id}` }))}
    />
  )
}

export function HotelsNavigationGroup(context: GroupContext) {
  const { t } = useTranslation()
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
    <PageGroup
      {...context}
      title={t('nav.hotels')}
      icon={BedDouble}
      area={AppRoute.HOTELS}
      expandedAtom={hotelsNavExpandedAtom}
      pages={pages.filter(page => page.isShown)}
    />
  )
}

interface PageGroupProps extends GroupContext {
  title: string
  icon: IconComponent
  /** All pages of the group are below this address. */
  area: string
  expandedAtom: typeof reportingNavExpandedAtom
  pages: PageInNavigationGroup[]
}

function PageGroup({
  title,
  icon,
  area,
  expandedAtom,
  pages,
  isCollapsed,
  pathname,
  onNavigate,
}: PageGroupProps) {
  const [isExpanded, setIsExpanded] = useAtom(expandedAtom)
  return (
    <NavigationGroup
      title={title}
      icon={icon}
      isCollapsed={isCollapsed}
      isExpanded={isExpanded}
      isAnyChildActive={isNavPathActive(pathname, area)}
      entries={pages}
      activeChildPath={pathname}
      onToggleExpand={() => setIsExpanded(!isExpanded)}
      onChildClick={onNavigate}
    />
  )
}
