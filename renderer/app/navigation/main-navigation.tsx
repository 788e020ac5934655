import { useAtomValue } from 'jotai'
import { ShieldUser } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate, useNavigation } from 'react-router'
import { useAdminMenu } from '@/admin/admin-menu'
import { AppRoute } from '@/core/page/app-route'
import { isHospitalityPbx } from '@/core/session/hospitality'
import { useHasRole } from '@/core/session/use-has-role'
import { useUserSession } from '@/core/session/use-user-session'
import { useIsWebPhoneSetUp } from '@/core/settings/app-settings'
import { useHotelPermissions } from '@/hospitality/hotel-permissions'
import { ActiveCallsBlock } from '@/phone/active-calls-block'
import { CallAudioHost } from '@/phone/call-audio-host'
import { hasSoftphoneCallAtom } from '@/telephony/calls/call-list'
import { useShowTexting } from '@/ui/branding/use-partner-branding'
import { ListPanelToggleButton } from '@/ui/list/list-panel-toggle-button'
import { setAdminReturnTo } from '../administration/admin-return'
import styles from './main-navigation.module.css'
import { isNavPathActive } from './nav-path'
import { useNavCollapsedState } from './nav-state'
import { CollapseTab } from './parts/collapse-tab'
import { NavigationItem } from './parts/navigation-item'
import { DashboardsNavigationGroup, HotelsNavigationGroup } from './parts/page-groups'
import {
  CallsTab,
  ContactsTab,
  FaxTab,
  MessagingTab,
  MissedCallsTab,
  VoicemailTab,
  WebPhoneTab,
} from './parts/section-tabs'

/** Buttons for all sections, with their numbers of unread items, and the active calls. */
export function MainNavigation() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const location = useLocation()
  // Marks the next page while its script is still loading.
  const { pathname } = useNavigation().location ?? location
  const [isCollapsed, setIsCollapsed] = useNavCollapsedState()
  const isHotel = useUserSession(session => isHospitalityPbx(session.pbx))
  const isAdmin = useHasRole()('admin')
  const hasAgentStatuses = useUserSession(session => Boolean(session.agentStatusesEnabled))
  const canUseWebPhone = useIsWebPhoneSetUp()
  // The user's only line may be given to a colleague during a call.
  const isOnCall = useAtomValue(hasSoftphoneCallAtom)
  const showsTexting = useShowTexting()
  const { hasAdminItems } = useAdminMenu()
  const { hasAnyAccess: hasHotelAccess } = useHotelPermissions()

  const groupProps = { isCollapsed, pathname, onNavigate: (path: string) => void navigate(path) }
  const getItemProps = (route: string) => ({
    id: route,
    isCollapsed,
    isSelected: isNavPathActive(pathname, route),
    onClick: groupProps.onNavigate,
  })
  return (
    <nav
      className={styles.navigation}
      data-collapsed={isCollapsed || undefined}
      aria-label={t('nav.mainNavigation')}
    >
      <ListPanelToggleButton />
      <ul className={styles.sections}>
        {isHotel && hasHotelAccess && <HotelsNavigationGroup {...groupProps} />}
        <CallsTab {...getItemProps(AppRoute.CALLS)} />
        <MissedCallsTab {...getItemProps(AppRoute.MISSED_CALLS)} />
        <VoicemailTab {...getItemProps(AppRoute.VOICEMAIL)} />
        {showsTexting && <MessagingTab {...getItemProps(AppRoute.MESSAGING)} />}
        <FaxTab {...getItemProps(AppRoute.FAX)} />
        <ContactsTab {...getItemProps(AppRoute.CONTACTS)} />
        <WebPhoneTab {...getItemProps(AppRoute.WEB_PHONE)} />
        {isAdmin && <DashboardsNavigationGroup {...groupProps} callCenterEnabled={hasAgentStatuses} />}
      </ul>
      <ActiveCallsBlock isCollapsed={isCollapsed} />
      <ul className={styles.footer}>
        {hasAdminItems && (
          <NavigationItem
            {...getItemProps(AppRoute.ADMIN)}
            title={t('baseSettings.admin')}
            icon={ShieldUser}
            onClick={route => {
              if (!isNavPathActive(pathname, route)) setAdminReturnTo(location.pathname, location.search)
              navigate(route)
            }}
          />
        )}
        <CollapseTab
          {...getItemProps(AppRoute.SETTINGS)}
          onSettingsClicked={groupProps.onNavigate}
          onCollapseClicked={() => setIsCollapsed(true)}
          onExpandClicked={() => setIsCollapsed(false)}
        />
      </ul>
      {(canUseWebPhone || isOnCall) && <CallAudioHost />}
    </nav>
  )
}
