/*
 * Warns while the update state has a help URL for a permission problem, and links to that help.
 * The URL doubles as the signal for the problem, so null means there is nothing to show. Closing
 * the banner sets an atom outside the component, and nothing here sets it back.
 */
import { atom, useAtom } from 'jotai'
import { TriangleAlert, X } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { openInNewTab } from '@/core/page/new-tab'
import { useAppUpdateState } from '@/core/updates/update-state'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { BannerFrame } from './banner-frame'
import type { SystemBannerProps } from './banner-slots'

/** Resets when the page reloads. */
const isDismissedAtom = atom(false)

/** Shows that the desktop app can't update, because the user's system account can't write to the app's folder. */
export function UpdatePermissionBanner({ onShowCallback }: SystemBannerProps) {
  const { t } = useTranslation()
  const helpUrl = useAppUpdateState(state => state.permissionHelpUrl)
  // Component state would be lost when the banner is unmounted, and the warning would come back
  // with the next mount.
  const [isDismissed, setIsDismissed] = useAtom(isDismissedAtom)
  const isShown = helpUrl !== null && !isDismissed
  useEffect(() => onShowCallback(isShown), [isShown, onShowCallback])
  // Created in each render but mounted only while the banner is shown, so a click on the help
  // button finds a URL that isn't null.
  const actions = (
    <>
      <VantriButton size="sm" variant={ButtonVariant.Default_200} onClick={() => openInNewTab(helpUrl)}>
        {t('updatePermissionBanner.howToFix')}
      </VantriButton>
      <IconButton
        variant={IconButtonVariant.Default_000}
        size="sm"
        actionIcon={X}
        tooltipText={t('tooltips.dismiss')}
        tooltipPlacement="left"
        onClick={() => setIsDismissed(true)}
      />
    </>
  )
  return (
    isShown && (
      <BannerFrame palette="orange" icon={TriangleAlert} actions={actions}>
        {t('updatePermissionBanner.message')}
      </BannerFrame>
    )
  )
}
