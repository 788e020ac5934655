import { useAtomValue } from 'jotai'
import { Rocket, X } from 'lucide-react'
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { SharedAnalyticsEvent } from '@/core/analytics/shared-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { BUILD_ENVIRONMENT } from '@/core/platform/environment'
import { isDesktopApp } from '@/core/platform/platform'
import { useLocalStorageState } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { parseStoredObject, parseStoredString } from '@/core/storage/stored-value-parsers'
import { installAppUpdate } from '@/core/updates/update-actions'
import { isUpdateDownloaded, useAppUpdateState } from '@/core/updates/update-state'
import { hasCallsAtom } from '@/telephony/calls/call-list'
import { useDesktopAppName } from '@/ui/branding/use-partner-branding'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { setModalState } from '@/ui/dialog/modal-state'
import { useWebAppVersion } from '../updates/web-app-version'
import { BannerFrame } from './banner-frame'
import type { SystemBannerProps } from './banner-slots'
import { DAY_MS, useIsBannerDismissed } from './dismissal'

interface Dismissal {
  /** ISO 8601. */
  lastDismissedDate?: string
  lastDismissedVersion?: string
}

const asDismissal = parseStoredObject<Dismissal>(
  {},
  { lastDismissedDate: parseStoredString, lastDismissedVersion: parseStoredString },
)

/** Shows that a restart or reload installs a newer version of the app. Hidden during calls. */
export function AppVersionBanner(props: SystemBannerProps) {
  return isDesktopApp() ? <DesktopVersionBanner {...props} /> : <WebVersionBanner {...props} />
}

function DesktopVersionBanner({ onShowCallback }: SystemBannerProps) {
  const { t } = useTranslation()
  const appName = useDesktopAppName()
  const isReady = useAppUpdateState(isUpdateDownloaded)
  const version = useAppUpdateState(state => state.version)
  const [isPutOff, setIsPutOff] = useState(false)
  // Shows the banner again for the next downloaded version.
  if (!isReady && isPutOff) setIsPutOff(false)
  return (
    <VersionBanner
      isWanted={isReady && !isPutOff}
      onShowCallback={onShowCallback}
      message={t('appVersionBanner.desktopUpdateAvailable', { version, appName })}
      onPutOff={() => {
        track(SharedAnalyticsEvent.VersionBannerDismissed, version)
        setIsPutOff(true)
      }}
    >
      <VantriButton size="sm" variant={ButtonVariant.Success_300} onClick={installAppUpdate}>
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
  const [dismissal, keepDismissal] = useLocalStorageState(StorageKey.AppVersionBanner, {}, asDismissal)
  const isPutOff = useIsBannerDismissed(dismissal.lastDismissedDate, DAY_MS)
  const isNews = !isPutOff || dismissal.lastDismissedVersion !== (latestVersion ?? undefined)
  // Only production builds show the banner. Developers reload their pages themselves.
  const isWanted = BUILD_ENVIRONMENT === 'production' && isClientOutOfDate && isNews
  const countShown = useEffectEvent(() => track(SharedAnalyticsEvent.VersionBannerShown, latestVersion))
  useEffect(() => {
    if (isWanted) countShown()
  }, [isWanted])
  return (
    <VersionBanner
      isWanted={isWanted}
      onShowCallback={onShowCallback}
      message={t('appVersionBanner.webUpdateAvailable')}
      onPutOff={() => {
        track(SharedAnalyticsEvent.VersionBannerDismissed, latestVersion)
        keepDismissal({
          lastDismissedDate: new Date().toISOString(),
          ...(latestVersion !== null && { lastDismissedVersion: latestVersion }),
        })
      }}
    >
      <VantriButton
        size="sm"
        variant={ButtonVariant.Success_300}
        onClick={() => {
          track(SharedAnalyticsEvent.VersionBannerRefreshed, latestVersion)
          location.reload()
        }}
      >
        {t('appVersionBanner.updateNow')}
      </VantriButton>
    </VersionBanner>
  )
}

interface VersionBannerProps extends SystemBannerProps {
  isWanted: boolean
  message: string
  onPutOff: () => void
  children: ReactNode
}

function VersionBanner({ isWanted, onShowCallback, message, onPutOff, children }: VersionBannerProps) {
  const { t } = useTranslation()
  const isShown = !useAtomValue(hasCallsAtom) && isWanted
  useEffect(() => onShowCallback(isShown), [isShown, onShowCallback])
  const actions = (
    <>
      {children}
      <IconButton
        variant={IconButtonVariant.Default_000}
        size="sm"
        actionIcon={X}
        tooltipText={t('appVersionBanner.remindLater')}
        tooltipPlacement="left"
        onClick={onPutOff}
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
