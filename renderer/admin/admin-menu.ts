// The menu of the administration, with the sections that the user may open.
import {
  Blocks,
  Building2,
  CalendarClock,
  CodeXml,
  Contact,
  Hash,
  MapPin,
  MessagesSquare,
  Music,
  Phone,
  Settings2,
  SlidersHorizontal,
  Users,
  Volume2,
  Workflow,
} from 'lucide-react'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { hasRole, isStaffOrSuperuser } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-session'
import { useShowTexting } from '@/ui/branding/use-partner-branding'
import type { IconComponent } from '@/ui/icons/icon-component'

interface Viewer {
  isAdmin: boolean
  isSenior: boolean
  isStaff: boolean
  showsTexting: boolean
}

const isAdmin = (viewer: Viewer) => viewer.isAdmin
const isSenior = (viewer: Viewer) => viewer.isSenior

const SECTIONS = [
  { value: 'devices', label: 'nav.devices', icon: Phone, isVisibleTo: isAdmin },
  { value: 'extensions', label: 'nav.extensions', icon: Hash, isVisibleTo: isAdmin },
  { value: 'integrations', label: 'nav.integrations', icon: Blocks, isVisibleTo: isAdmin },
  {
    value: 'messaging-groups',
    label: 'nav.messagingGroups',
    icon: MessagesSquare,
    isVisibleTo: (viewer: Viewer) => viewer.isAdmin && viewer.showsTexting,
  },
  { value: 'music-on-hold', label: 'nav.musicOnHold', icon: Music, isVisibleTo: isAdmin },
  { value: 'phone-numbers', label: 'nav.phoneNumbers', icon: Contact, isVisibleTo: isAdmin },
  { value: 'locations', label: 'nav.locations', icon: MapPin, isVisibleTo: isAdmin },
  { value: 'schedules', label: 'nav.schedules', icon: CalendarClock, isVisibleTo: isAdmin },
  { value: 'sound-clips', label: 'nav.soundClips', icon: Volume2, isVisibleTo: isAdmin },
  { value: 'switchboards', label: 'nav.switchboard', icon: Workflow, isVisibleTo: isAdmin },
  { value: 'system-settings', label: 'nav.systemSettings', icon: SlidersHorizontal, isVisibleTo: isAdmin },
  {
    value: 'pbx-settings',
    label: 'nav.pbxSettings',
    icon: Settings2,
    isVisibleTo: (viewer: Viewer) => viewer.isStaff,
  },
  { value: 'users', label: 'nav.users', icon: Users, isVisibleTo: isSenior },
  { value: 'user-groups', label: 'nav.userGroups', icon: Building2, isVisibleTo: isSenior },
  { value: 'api-access', label: 'nav.apiAccess', icon: CodeXml, isVisibleTo: isAdmin },
] as const

type AdminSection = (typeof SECTIONS)[number]['value']

const DEVELOPER_SECTIONS: AdminSection[] = ['api-access']

interface AdminMenuItem {
  value: AdminSection
  label: string
  icon: IconComponent
}

export interface AdminMenuGroup {
  id: 'main' | 'developers'
  label: string | null
  items: AdminMenuItem[]
}

export function useAdminMenu() {
  const { t, i18n } = useTranslation()
  const userRoles = useUserSession(session => session.userRoles)
  const showsTexting = useShowTexting()
  const language = i18n.resolvedLanguage
  return useMemo(() => {
    const viewer = {
      isAdmin: hasRole(userRoles, 'admin'),
      isSenior: hasRole(userRoles, 'senior'),
      isStaff: isStaffOrSuperuser(userRoles),
      showsTexting,
    }
    const items = SECTIONS.filter(section => section.isVisibleTo(viewer))
      .map(({ value, label, icon }): AdminMenuItem => ({ value, label: t(label), icon }))
      .sort((one, other) => one.label.localeCompare(other.label, language))
    const isForDevelopers = ({ value }: AdminMenuItem) => DEVELOPER_SECTIONS.includes(value)
    const groups: AdminMenuGroup[] = [
      { id: 'main', label: null, items: items.filter(item => !isForDevelopers(item)) },
      { id: 'developers', label: t('nav.developers'), items: items.filter(isForDevelopers) },
    ]
    const adminMenuGroups = groups.filter(group => group.items.length > 0)
    return {
      adminMenuItems: adminMenuGroups.flatMap(group => group.items),
      adminMenuGroups,
      hasAdminItems: items.length > 0,
    }
  }, [userRoles, showsTexting, t, language])
}
