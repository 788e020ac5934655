/*
 * Lets the user choose whether links open in the desktop app, and offers to open or download that
 * app. Ask and Never are stored at once in `desktopLinkPreferenceAtom`, whereas Always first
 * launches the app through `launchConfirm` and is stored only when the dialog reports a
 * confirmation. Until then the dropdown keeps the old mode, because its selection is derived from
 * the stored preference.
 */
import { useAtom } from 'jotai'
import { useTranslation } from 'react-i18next'
import {
  DesktopLinkMode,
  desktopLinkPreferenceAtom,
  getDesktopLinkMode,
  launchAppLink,
  toAppLink,
} from '@/core/desktop/app-links'
import { AppRoute } from '@/core/page/app-route'
import { openInNewTab } from '@/core/page/new-tab'
import { useDesktopAppName, useDesktopInstallerUrl } from '@/ui/branding/use-partner-branding'
import { TextButton, TextButtonVariant } from '@/ui/button/text-button'
import { DesktopLaunchConfirmDialog } from '@/ui/desktop-app/desktop-launch-confirm-dialog'
import { useDesktopAppLaunch } from '@/ui/desktop-app/use-desktop-app-launch'
import { DropdownSelectButton } from '@/ui/select/dropdown-select-button'
import { ProfileBlockLayout } from './profile-block-layout'
import styles from './profile-settings.module.css'

/**
 * Gives the order of the menu. `selectedIndex` is a position in this array, so Never has the index
 * 2.
 */
const MODES = [DesktopLinkMode.Ask, DesktopLinkMode.Always, DesktopLinkMode.Never]

/**
 * Used both for the launch that the user has to confirm and for the button that opens the app.
 */
const settingsLink = toAppLink(AppRoute.SETTINGS)

/** Sets whether this browser opens links to the app in the desktop app. */
export function DesktopAppLinkSettings() {
  const { t } = useTranslation()
  const appName = useDesktopAppName()
  const installerUrl = useDesktopInstallerUrl()
  const [preference, setPreference] = useAtom(desktopLinkPreferenceAtom)
  const launchConfirm = useDesktopAppLaunch()
  // The stored preference can have another shape than `{ mode }`, so it is turned into a mode
  // before it is compared or shown.
  const current = getDesktopLinkMode(preference)
  const selectMode = (mode: DesktopLinkMode) => {
    // Choosing the current mode again does nothing. For Always, this avoids launching the app and
    // asking for a confirmation that was already given.
    if (mode === current) return
    // The user must first confirm that the desktop app opens. Otherwise every link would fail.
    if (mode === DesktopLinkMode.Always) launchConfirm.launch(settingsLink)
    else setPreference({ mode })
  }
  // This is the only place here that stores Always. Without the confirmation, the earlier
  // preference remains.
  const confirm = () => {
    setPreference({ mode: DesktopLinkMode.Always })
    launchConfirm.close()
  }
  return (
    <ProfileBlockLayout id="desktop-app" title={t('profileSettings.desktopApp.label')}>
      <p id="desktop-link-mode">{t('profileSettings.desktopApp.modeLabel', { appName })}</p>
      <DropdownSelectButton
        variant={TextButtonVariant.Gray_1300}
        labelledBy="desktop-link-mode"
        items={MODES.map(mode => ({ value: mode, content: t(`profileSettings.desktopApp.modes.${mode}`) }))}
        selectedIndex={MODES.indexOf(current)}
        onSelect={selectMode}
        menuOptions={{ width: '18rem' }}
      />
      <p className={styles.note}>{t('profileSettings.desktopApp.modeHint')}</p>
      <TextButton onLinkClick={() => launchAppLink(settingsLink)}>
        {t('profileSettings.openDesktopApp')}
      </TextButton>
      <TextButton onLinkClick={() => openInNewTab(installerUrl)}>
        {t('profileSettings.downloadApp')}
      </TextButton>
      <DesktopLaunchConfirmDialog launchConfirm={launchConfirm} onConfirmed={confirm} />
    </ProfileBlockLayout>
  )
}
