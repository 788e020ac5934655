import { useTranslation } from 'react-i18next'
import { isDesktopApp } from '@/core/platform/platform'
import { TextButton } from '@/ui/button/text-button'
import { SettingsPageBody, SettingsPanel } from '@/ui/card/settings-layout'
import { confirmLogOut } from '../log-out'
import { ColorModeBlock } from './color-mode-block'
import { DataRegionBlock } from './data-region-block'
import { DesktopAppLinkSettings } from './desktop-app-link-settings'
import { HelpBlock } from './help-block'
import { LanguageBlock } from './language-block'
import { MyProfile } from './my-profile-block'
import { CurrentPbxBlock } from './pbx-block'

export function ProfileSettings() {
  const { t } = useTranslation()
  return (
    <SettingsPageBody>
      <SettingsPanel>
        <MyProfile />
        <CurrentPbxBlock />
        {isDesktopApp() ? <DataRegionBlock /> : <DesktopAppLinkSettings />}
        <ColorModeBlock />
        <LanguageBlock />
        <HelpBlock />
        <TextButton onLinkClick={confirmLogOut}>{t('profileSettings.logOut')}</TextButton>
      </SettingsPanel>
    </SettingsPageBody>
  )
}
