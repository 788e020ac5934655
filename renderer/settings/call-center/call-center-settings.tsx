import { useAtomValue } from 'jotai'
import { useTranslation } from 'react-i18next'
import { hasAdminRoleName, hasRole } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-session'
import { isAgentModeAtom } from '@/core/settings/agent-mode'
import { useAppSetting } from '@/core/settings/stored-settings'
import { SettingsPageBody, SettingsPanel } from '@/ui/card/settings-layout'
import { SettingsToggleCard } from '@/ui/card/settings-toggle-card'
import { setAgentModeEnabled } from './agent-mode'
import { CustomStatusesSection } from './custom-statuses-section'

/** Turns agent mode on or off on this machine, and lets administrators edit the custom statuses of agents. */
export function CallCenterSettings() {
  const { t } = useTranslation()
  // The switch shows the stored setting, so that it can also be turned off on a PBX without agent statuses.
  const isEnabled = useAppSetting(settings => settings.callCenter.isEnabled)
  const isAgentMode = useAtomValue(isAgentModeAtom)
  const isAdmin = useUserSession(
    ({ userRoles }) => hasRole(userRoles, 'admin') || hasAdminRoleName(userRoles),
  )
  const pbx = useUserSession(session => session.pbx)
  return (
    <SettingsPageBody title={t('baseSettings.callCenter')}>
      <SettingsPanel id="agent-mode">
        <SettingsToggleCard
          label={t('callCenterSettings.enableAgentMode')}
          isChecked={isEnabled}
          onClick={() => setAgentModeEnabled(!isEnabled)}
        />
        {isAgentMode && isAdmin && pbx && <CustomStatusesSection pbx={pbx} />}
      </SettingsPanel>
    </SettingsPageBody>
  )
}
