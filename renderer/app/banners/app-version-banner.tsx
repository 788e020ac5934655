/*
 * Tells the user that a newer version is ready and offers to restart or reload into it. The
 * desktop variant follows the state of the downloaded update and keeps a dismissal in memory,
 * while the web variant compares versions and keeps a dismissal in local storage. Both hand their
 * wish to be visible to one shared component, which adds the rule about calls, reports the result
 * through `onShowCallback` and draws the frame. The components stay mounted while nothing is
 * visible, because the parent learns of changes only through that callback.
 */
import { useAtomValue } from 'jotai'
import { Rocket, X } from 'lucide-react'
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { SharedAnalyticsEvent } from '@/core/analytics/shared-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { BUILD_ENVIRONMENT } from '@/core/platform/environment'
import { isDesktopApp } from '@/core/platform/platform'
import { useLocalStorageState } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredObjectParser, parseStoredString } from '@/core/storage/stored-value-parsers'
import { installDownloadedUpdate } from '@/core/updates/update-actions'
import { isUpdateDownloaded, useAppUpdateState } from '@/core/updates/update-state'
import { hasCallsAtom } from '@/telephony/calls/call-list'
import { useDesktopAppName } from '@/ui/branding/use-partner-branding'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { setModalState } from '@/ui/dialog/modal-state'
import { useWebAppVersion } from '../updates/use-web-app-version'
import { BannerFrame } from './banner-frame'
import type { SystemBannerProps } from './banner-slots'
import { DAY_MS, useIsBannerDismissed } from './dismissal'

/**
 * Both fields are optional, because nothing is stored before the first dismissal and a dismissal
 * can happen while the latest version is unknown.
 */
interface Dismissal {
  /** ISO 8601. */
  lastDismissedDate?: string
  lastDismissedVersion?: string
}

const parseDismissal = createStoredObjectParser<Dismissal>(
  {},
  { lastDismissedDate: parseStoredString, lastDismissedVersion: parseStoredString },
)

/** Shows that a restart or reload installs a newer version of the app. Hidden during calls. */
export function AppVersionBanner(props: SystemBannerProps) {
  // Two components instead of conditions within one, so that each variant runs only its own hooks.
  return isDesktopApp() ? <DesktopVersionBanner {...props} /> : <WebVersionBanner {...props} />
}

function DesktopVersionBanner({ onShowCallback }: SystemBannerProps) {
  const { t } = useTranslation()
  const appName = useDesktopAppName()
  const isReady = useAppUpdateState(isUpdateDownloaded)
  const version = useAppUpdateState(state => state.version)
  // Later checks report the same version again.
  const [dismissedVersion, setDismissedVersion] = useState<string | null>(null)
  // A null version also hides the banner at first, because it equals the initial
  // `dismissedVersion`. After 1.2.0 is dismissed, the banner stays hidden for 1.2.0 and returns
  // for 1.3.0, or once this component is mounted anew.
  return (
    <VersionBanner
      shouldShow={isReady && version !== dismissedVersion}
      onShowCallback={onShowCallback}
      message={t('appVersionBanner.desktopUpdateAvailable', { version, appName })}
      onDismiss={() => {
        track(SharedAnalyticsEvent.VersionBannerDismissed, version)
        setDismissedVersion(version)
      }}
    >
      <VantriButton size="sm" variant={ButtonVariant.Success_300} onClick={installDownloadedUpdate}>
        {t('appVersionBanner.restartAndUpdate')}
      </VantriButton>
      <VantriButton
        size="sm"
        variant={ButtonVariant.Success_100}
        onClick={() => setModalState('changelogModal', { open: true })}
      >
        {t('appVersionBanner.whatsNew')}
      </VantriButton>
    </VersionBanner>
  )
}

function WebVersionBanner({ onShowCallback }: SystemBannerProps) {
  const { t } = useTranslation()
  const { latestVersion, isClientOutOfDate } = useWebAppVersion()
  const [dismissal, storeDismissal] = useLocalStorageState(StorageKey.AppVersionBanner, {}, parseDismissal)
  const isDismissed = useIsBannerDismissed(dismissal.lastDismissedDate, DAY_MS)
  // A dismissal holds only for the version it was made for. If 2.0 was dismissed an hour ago, 2.0
  // stays hidden, but 2.1 is due at once. Null becomes undefined here, so that an unknown version
  // equals a missing `lastDismissedVersion`.
  const isDue = !isDismissed || dismissal.lastDismissedVersion !== (latestVersion ?? undefined)
  // Only production builds show the banner. Developers reload their pages themselves.
  const shouldShow = BUILD_ENVIRONMENT === 'production' && isClientOutOfDate && isDue
  // Reads the version at the time of the event without making it a dependency, so another new
  // version doesn't count as a second showing while the banner is due. Calls aren't part of
  // `shouldShow` either, so a banner that returns after a call isn't tracked again.
  const trackShown = useEffectEvent(() => track(SharedAnalyticsEvent.VersionBannerShown, latestVersion))
  useEffect(() => {
    if (shouldShow) trackShown()
  }, [shouldShow])
  return (
    <VersionBanner
      shouldShow={shouldShow}
      onShowCallback={onShowCallback}
      message={t('appVersionBanner.webUpdateAvailable')}
      onDismiss={() => {
        track(SharedAnalyticsEvent.VersionBannerDismissed, latestVersion)
        // An unknown version is left out instead of stored as null, which matches the comparison
        // in `isDue`.
        storeDismissal({
          lastDismissedDate: new Date().toISOString(),
          ...(latestVersion !== null && { lastDismissedVersion: latestVersion }),
        })
      }}
    >
      <VantriButton
        size="sm"
        variant={ButtonVariant.Success_300}
        onClick={() => {
          // Tracked first, because the reload ends the scripts of this page.
          track(SharedAnalyticsEvent.VersionBannerRefreshed, latestVersion)
          location.reload()
        }}
      >
        {t('appVersionBanner.updateNow')}
      </VantriButton>
    </VersionBanner>
  )
}

/**
 * `shouldShow` is what the variant wants. The banner can still be hidden by a call.
 */
interface VersionBannerProps extends SystemBannerProps {
  shouldShow: boolean
  message: string
  onDismiss: () => void
  children: ReactNode
}

function VersionBanner({ shouldShow, onShowCallback, message, onDismiss, children }: VersionBannerProps) {
  const { t } = useTranslation()
  // The hook has to stay on the left of `&&`. On the right it would be skipped while `shouldShow`
  // is false, and React requires the same hooks in each render.
  const isShown = !useAtomValue(hasCallsAtom) && shouldShow
  // An effect after the paint would let the page move up and down again when a call ends.
  useLayoutEffect(() => onShowCallback(isShown), [isShown, onShowCallback])
  const actions = (
    <>
      {children}
      <IconButton
        variant={IconButtonVariant.Default_000}
        size="sm"
        actionIcon={X}
        tooltipText={t('appVersionBanner.remindLater')}
        tooltipPlacement="left"
        onClick={onDismiss}
      />
    </>
  )
  return (
    isShown && (
      <BannerFrame palette="green" icon={Rocket} actions={actions} aria-label={message}>
        {message}
      </BannerFrame>
    )
  )
}

function track(event: SharedAnalyticsEvent, latestVersion: string | null): void {
  telemetry.track(AnalyticsNamespace.SHARED, event, { latestVersion, currentVersion: __APP_VERSION__ })
}
