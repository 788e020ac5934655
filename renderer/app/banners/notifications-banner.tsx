/*
 * Asks browser users to allow notifications and briefly thanks them once they do. The prompt needs
 * a condition that has held for two seconds, while the thanks depend on a local flag that a timer
 * clears. A click on the link requests the permission: a grant leads to the thanks and a sample
 * notification, any other answer is stored as a dismissal, just like the close button. The stored
 * date then hides the prompt for a day.
 */
import { Bell, X } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { SharedAnalyticsEvent } from '@/core/analytics/shared-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { useNotifications } from '@/core/notifications/notifications'
import { AppRoute } from '@/core/page/app-route'
import { isDesktopApp } from '@/core/platform/platform'
import { useLocalStorageState } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredObjectParser, parseStoredString } from '@/core/storage/stored-value-parsers'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { TextButton } from '@/ui/button/text-button'
import { BannerFrame } from './banner-frame'
import type { SystemBannerProps } from './banner-slots'
import { DAY_MS, useIsBannerDismissed } from './dismissal'
import styles from './notifications-banner.module.css'

interface Dismissal {
  /** When the user last dismissed the banner, in ISO 8601. */
  lastDate?: string
}

const parseDismissal = createStoredObjectParser<Dismissal>({}, { lastDate: parseStoredString })

/** Delay before the banner appears, and how long its thanks are shown. */
const DELAY_MS = 2_000

/** Asks for the permission to show notifications, in browsers that support them. */
export function NotificationsBanner({ onShowCallback }: SystemBannerProps) {
  const { t } = useTranslation()
  const { isSupported, hasGranted, requestPermission, sendSampleNotification } = useNotifications()
  const [{ lastDate }, storeDismissal] = useLocalStorageState(
    StorageKey.NotificationsBanner,
    {},
    parseDismissal,
  )
  const isDismissed = useIsBannerDismissed(lastDate, DAY_MS)
  // Becomes false as soon as the permission is granted, which is why the thanks can't depend on
  // it.
  const shouldShow = !isDesktopApp() && isSupported && !hasGranted && !isDismissed
  const isDelayOver = useDelayedCondition(shouldShow)
  const [showsThanks, setShowsThanks] = useState(false)
  // The delayed value is still true in the render in which the condition ends, because its reset
  // follows in an effect. Checking shouldShow as well hides the prompt at once.
  const isShown = showsThanks || (shouldShow && isDelayOver)
  useEffect(() => onShowCallback(isShown), [isShown, onShowCallback])
  // Starts the countdown when the thanks appear. The cleanup cancels it if the banner is unmounted
  // earlier.
  useEffect(() => {
    if (!showsThanks) return
    const timer = setTimeout(() => setShowsThanks(false), DELAY_MS)
    return () => clearTimeout(timer)
  }, [showsThanks])

  const dismiss = () => storeDismissal({ lastDate: new Date().toISOString() })
  const enableNotifications = async () => {
    track(SharedAnalyticsEvent.NotificationBannerEnableClicked)
    // Closing the browser's prompt without a choice also ends in the else branch, so the banner
    // waits a day before it asks again.
    if ((await requestPermission()) === 'granted') {
      track(SharedAnalyticsEvent.NotificationBannerGranted)
      setShowsThanks(true)
      sendSampleNotification()
    } else {
      track(SharedAnalyticsEvent.NotificationBannerBlocked)
      dismiss()
    }
  }
  // This return must stay below the hooks, since React needs the same hooks in each render.
  if (!isShown) return null
  if (showsThanks) {
    return (
      <BannerFrame palette="green" icon={Bell} actions={null} role="status">
        {`${t('notificationsBanner.grantedPrefix')}\u00a0`}
        <Link className={styles.link} to={`${AppRoute.SETTINGS}/notifications`}>
          {t('notificationsBanner.settings')}
        </Link>
        .
      </BannerFrame>
    )
  }
  const closeButton = (
    <IconButton
      variant={IconButtonVariant.Default_000}
      size="sm"
      actionIcon={X}
      tooltipText={t('tooltips.dismiss')}
      tooltipPlacement="left"
      onClick={dismiss}
    />
  )
  return (
    <BannerFrame palette="brand" icon={Bell} actions={closeButton}>
      {`${t('notificationsBanner.prompt')} `}
      <TextButton textButtonProps={{ className: styles.link }} onLinkClick={enableNotifications}>
        {t('notificationsBanner.enable')}
      </TextButton>
    </BannerFrame>
  )
}

/** Returns whether a condition has been true for `DELAY_MS`. */
function useDelayedCondition(condition: boolean): boolean {
  const [hasLasted, setHasLasted] = useState(false)
  // The condition must hold without a break: if it is true for 1.5 seconds, turns false and
  // becomes true again, the full two seconds start over.
  useEffect(() => {
    if (!condition) return
    const timer = setTimeout(() => setHasLasted(true), DELAY_MS)
    return () => {
      clearTimeout(timer)
      // Without this reset, a condition that returns later would count as lasting immediately, and
      // the banner would appear without the delay.
      setHasLasted(false)
    }
  }, [condition])
  return hasLasted
}

function track(event: SharedAnalyticsEvent): void {
  telemetry.track(AnalyticsNamespace.SHARED, event)
}
