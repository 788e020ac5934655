/*
 * Offers people in a browser a strip with buttons to launch the desktop app, download its
 * installer, open the settings or stop the offer. Whether it shows follows from the platform, the
 * link preference and the age of the last dismissal, and the result goes to the parent through its
 * callback. Dismissing, downloading and confirming a launch all write a date to the preference
 * atom, so the strip hides because its condition is computed again, not through a flag of its own.
 * The launch dialog is rendered beside the strip and can outlive it.
 */
import { useAtom } from 'jotai'
import { Download, MonitorDown, Settings, X } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import {
  DesktopLinkMode,
  desktopLinkPreferenceAtom,
  getDesktopLinkMode,
  toAppLink,
} from '@/core/desktop/app-links'
import { AppRoute } from '@/core/page/app-route'
import { openInNewTab } from '@/core/page/new-tab'
import { isDesktopApp } from '@/core/platform/platform'
import { getDesktopPlatform } from '@/ui/branding/desktop-platform'
import { useDesktopAppName, useDesktopInstallerUrl } from '@/ui/branding/use-partner-branding'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { Tooltip } from '@/ui/button/tooltip'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { DesktopLaunchConfirmDialog } from '@/ui/desktop-app/desktop-launch-confirm-dialog'
import { useDesktopAppLaunch } from '@/ui/desktop-app/use-desktop-app-launch'
import { BannerFrame } from './banner-frame'
import type { SystemBannerProps } from './banner-slots'
import styles from './desktop-app-banner.module.css'
import { DAY_MS, useIsBannerDismissed } from './dismissal'

const DISMISSAL_DURATION_MS = 3 * DAY_MS

/** Invites browser users to open the page in the desktop app, if their system supports it. */
export function DesktopAppBanner({ onShowCallback }: SystemBannerProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const appName = useDesktopAppName()
  const installerUrl = useDesktopInstallerUrl()
  const launchConfirm = useDesktopAppLaunch()
  const [preference, setPreference] = useAtom(desktopLinkPreferenceAtom)
  // A dismissal hides the banner for 72 hours. After that the hook renders again, and the banner
  // returns if the other conditions still hold.
  const isDismissed = useIsBannerDismissed(preference.lastDismissDate, DISMISSAL_DURATION_MS)
  const isShown =
    !isDesktopApp() &&
    getDesktopPlatform() !== null &&
    getDesktopLinkMode(preference) === DesktopLinkMode.Ask &&
    !isDismissed
  // Runs for false as well, so the parent also learns when the banner goes away. A callback that
  // changes on each render would run this effect each time.
  useEffect(() => onShowCallback(isShown), [isShown, onShowCallback])
  // The spread keeps the chosen mode, so putting the banner off doesn't change how links open.
  const dismiss = () => setPreference(state => ({ ...state, lastDismissDate: new Date().toISOString() }))

  const launch = () => {
    // Reads the browser's location at the click, not during rendering, so the link follows the
    // current route. On /calls?tab=1#top it passes exactly that text, without the origin.
    const { pathname, search, hash } = location
    launchConfirm.launch(toAppLink(pathname + search + hash))
  }
  const download = () => {
    openInNewTab(installerUrl)
    // A download counts as a dismissal, so the banner doesn't keep asking while the user installs
    // the app.
    dismiss()
  }
  const buttonProps = { size: 'sm', variant: ButtonVariant.Success_100 } as const
  const iconButtonProps = {
    size: 'sm',
    variant: IconButtonVariant.Default_000,
    tooltipPlacement: 'left',
  } as const
  const actions = (
    <>
      <Tooltip content={t('desktopAppBanner.launchAppTooltip')}>
        <VantriButton size="sm" variant={ButtonVariant.Success_300} onClick={launch}>
          {t('desktopAppBanner.launchApp')}
        </VantriButton>
      </Tooltip>
      <Tooltip content={t('desktopAppBanner.downloadAppTooltip')}>
        <VantriButton {...buttonProps} leftIcon={Download} onClick={download}>
          {t('desktopAppBanner.download')}
        </VantriButton>
      </Tooltip>
      <IconButton
        {...iconButtonProps}
        actionIcon={Settings}
        tooltipText={t('desktopAppBanner.settings')}
        onClick={() => navigate(AppRoute.SETTINGS)}
      />
      <VantriButton {...buttonProps} onClick={() => setPreference({ mode: DesktopLinkMode.Never })}>
        {t('desktopAppBanner.dontAskAgain')}
      </VantriButton>
      <IconButton
        {...iconButtonProps}
        actionIcon={X}
        tooltipText={t('desktopAppBanner.remindMeLater')}
        onClick={dismiss}
      />
    </>
  )
  // The dialog must stay outside the condition: confirming dismisses the banner, and a dialog
  // inside it would be unmounted before it could close and move the focus.
  return (
    <>
      {isShown && (
        <BannerFrame palette="green" icon={MonitorDown} actions={actions}>
          <span className={styles.long}>{t('desktopAppBanner.tryDesktopApp', { appName })}</span>
          <span className={styles.short}>{t('desktopAppBanner.desktopAppName', { appName })}</span>
        </BannerFrame>
      )}
      <DesktopLaunchConfirmDialog
        launchConfirm={launchConfirm}
        title={t('desktopAppBanner.launchConfirmTitle')}
        confirmHint={t('desktopAppBanner.alwaysOpenHint')}
        // The button that opened the dialog disappears with the banner.
        finalFocusEl={() => (isShown ? null : document.getElementById('page-heading'))}
        onConfirmed={() => {
          launchConfirm.close()
          dismiss()
        }}
      />
    </>
  )
}
