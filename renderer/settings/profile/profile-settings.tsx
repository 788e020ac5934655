/*
 * Assembles the profile page from its blocks in the order in which they appear, and ends it with
 * the button for logging out. The blocks get no props, as each one obtains what it needs by
 * itself. A browser shows the settings for opening links in the desktop app, while the desktop app
 * shows the data region in that place.
 */
import { useTranslation } from 'react-i18next'
import { isDesktopApp } from '@/core/platform/platform'
import { TextButton } from '@/ui/button/text-button'
import { SettingsPageBody, SettingsPanel } from '@/ui/card/settings-layout'
import { confirmAndLogOut } from '../log-out'
import { ColorModeBlock } from './color-mode-block'
import { CurrentDataRegionBlock } from './data-region-block'
import { DesktopAppLinkSettings } from './desktop-app-link-settings'
import { HelpBlock } from './help-block'
import { LanguageBlock } from './language-block'
import { MyProfileBlock } from './my-profile-block'
import { CurrentPbxBlock } from './pbx-block'

export function ProfileSettings() {
  const { t } = useTranslation()
  return (
    <SettingsPageBody>
      <SettingsPanel>
        <MyProfileBlock />
        <CurrentPbxBlock />
        {isDesktopApp() ? <CurrentDataRegionBlock /> : <DesktopAppLinkSettings />}
        <ColorModeBlock />
        <LanguageBlock />
        <HelpBlock />
        <TextButton onLinkClick={confirmAndLogOut}>{t('profileSettings.logOut')}</TextButton>
      </SettingsPanel>
    </SettingsPageBody>
  )
}
