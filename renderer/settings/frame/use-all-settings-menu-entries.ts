import { useAtomValue } from 'jotai'
import {
  AudioLines,
  Bell,
  FlaskConical,
  Headset,
  Keyboard,
  type LucideIcon,
  MessageSquareText,
  Phone,
  PhoneOff,
  Plug,
  Printer,
  RefreshCw,
  User,
} from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { isDesktopApp } from '@/core/platform/platform'
import { useUserSession } from '@/core/session/use-user-session'
import { experimentsAtom } from '@/core/settings/experiments'
import { canUseIntegrations } from '../integrations/integrations-access'
import { SettingsSection } from './section'

export interface SettingsMenuEntry {
  label: string
  value: SettingsSection
  icon: LucideIcon
  badge?: string | undefined
  hideInMenu?: boolean
}

/** Returns the entries of all sections. Those with `hideInMenu` open only by their address. */
export function useAllSettingsMenuEntries(): SettingsMenuEntry[] {
  const { t } = useTranslation()
  const hasCallCenter = useUserSession(session => Boolean(session.agentStatusesEnabled))
  const hasIntegrationAccess = useUserSession(session => canUseIntegrations(session.userRoles))
  const { integrationsEnabled } = useAtomValue(experimentsAtom)
  const isApp = isDesktopApp()
  const newBadge = isApp ? t('baseSettings.new') : undefined
  return [
    { value: SettingsSection.PROFILE, label: t('baseSettings.profile'), icon: User },
    { value: SettingsSection.SNIPPETS, label: t('baseSettings.snippets'), icon: MessageSquareText },
    { value: SettingsSection.PHONE, label: t('baseSettings.phone'), icon: Phone },
    { value: SettingsSection.FAX, label: t('baseSettings.fax'), icon: Printer },
    { value: SettingsSection.NOTIFICATIONS, label: t('baseSettings.notifications'), icon: Bell },
    { value: SettingsSection.AUDIO, label: t('baseSettings.audio'), icon: AudioLines },
    { value: SettingsSection.BLOCKED_NUMBERS, label: t('baseSettings.blockedNumbers'), icon: PhoneOff },
    {
      value: SettingsSection.CALL_CENTER,
      label: t('baseSettings.callCenter'),
      icon: Headset,
      hideInMenu: !hasCallCenter,
    },
    {
      value: SettingsSection.INTEGRATIONS,
      label: t('baseSettings.integrations'),
      icon: Plug,
      badge: t('experimentsState.badge.beta'),
      hideInMenu: !integrationsEnabled || !hasIntegrationAccess,
    },
    {
      value: SettingsSection.EXPERIMENTS,
      label: t('baseSettings.experiments'),
      icon: FlaskConical,
      badge: newBadge,
    },
    {
      value: SettingsSection.UPDATES,
      label: t('baseSettings.updates'),
      icon: RefreshCw,
      badge: newBadge,
      hideInMenu: !isApp,
    },
    { value: SettingsSection.SHORTCUTS, label: t('baseSettings.shortcutKeys'), icon: Keyboard },
  ]
}
