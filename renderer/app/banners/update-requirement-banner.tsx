/*
 * Shows either a recommendation to update, which can be dismissed, or a notice without buttons
 * that an update is required. The outer component picks one from the level in the update state and
 * reports to its parent whether anything is visible. The recommendation includes a button for the
 * next step, which changes as the update state moves from checking through downloading to ready.
 * Analytics cover the recommendation only, while the required notice and a finished download are
 * announced.
 */
import { atom, useAtom, useAtomValue } from 'jotai'
import { CircleArrowUp, TriangleAlert } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { DesktopUpdateAnalyticsEvent } from '@/core/analytics/desktop-update-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { announce } from '@/core/announcements/announcer'
import { openInNewTab } from '@/core/page/new-tab'
import { checkForUpdates, installDownloadedUpdate, updateAnyway } from '@/core/updates/update-actions'
import {
  findInstallerUrl,
  isCheckingOrDownloadingUpdate,
  isUpdateDownloaded,
  useAppUpdateState,
} from '@/core/updates/update-state'
import { hasCallsAtom } from '@/telephony/calls/call-list'
import { useDesktopAppName } from '@/ui/branding/use-partner-branding'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import type { UpdateRequirement } from '../../../bridge/updates'
import { BannerFrame } from './banner-frame'
import type { SystemBannerProps } from './banner-slots'
import { formatRequiredByDate } from './required-by-date'

/** Resets when the page reloads. */
const isDismissedAtom = atom(false)

/** Recommends an update, or shows that one is required as soon as there is no call and no unsaved work. */
export function UpdateRequirementBanner({ onShowCallback }: SystemBannerProps) {
  const requirement = useAppUpdateState(state => state.requirement)
  const [isDismissed, setIsDismissed] = useAtom(isDismissedAtom)
  const isRequired = requirement?.level === 'required'
  // The dismissal affects only the recommended level. If the user clicks "Later" and the level
  // then rises to "required", the banner comes back.
  const isShown = isRequired || (requirement?.level === 'recommended' && !isDismissed)
  useEffect(() => onShowCallback(isShown), [isShown, onShowCallback])
  if (!requirement || !isShown) return null
  return isRequired ? (
    <RequiredBanner />
  ) : (
    <RecommendedBanner requirement={requirement} onDismiss={() => setIsDismissed(true)} />
  )
}

function RequiredBanner() {
  const { t } = useTranslation()
  const hasCalls = useAtomValue(hasCallsAtom)
  const appName = useDesktopAppName()
  // A call takes precedence in the text. When it ends, the message switches to the one about
  // unsaved changes.
  const message = hasCalls
    ? t('updateRequirement.requiredDuringCall', { appName })
    : t('updateRequirement.requiredWithUnsavedChanges', { appName })
  // Depends on the text, so a call that starts or ends causes a new announcement, while other
  // renders don't.
  useEffect(() => announce(message), [message])
  return (
    <BannerFrame palette="orange" icon={TriangleAlert} actions={null}>
      {message}
    </BannerFrame>
  )
}

interface RecommendedBannerProps {
  requirement: UpdateRequirement
  onDismiss: () => void
}

function RecommendedBanner({ requirement, onDismiss }: RecommendedBannerProps) {
  const { t, i18n } = useTranslation()
  const appName = useDesktopAppName()
  // Undefined for a missing or invalid date, which selects the message without a date below.
  const date = formatRequiredByDate(requirement.requiredBy, i18n.language)
  const track = (event: DesktopUpdateAnalyticsEvent) =>
    telemetry.track(AnalyticsNamespace.DESKTOP, event, {
      current_version: requirement.currentVersion,
      recommended_version: requirement.recommendedVersion,
    })
  // The effect event reads the current versions but isn't a dependency, so a new revision that
  // arrives while the banner is visible isn't tracked as shown again.
  const trackShown = useEffectEvent(() => track(DesktopUpdateAnalyticsEvent.UpdateRecommendedShown))
  useEffect(() => trackShown(), [])
  const actions = (
    <>
      <NextStep />
      <VantriButton
        size="sm"
        variant={ButtonVariant.Default_100}
        onClick={() => {
          // Tracked before onDismiss, which removes this component.
          track(DesktopUpdateAnalyticsEvent.UpdateRecommendedDismissed)
          onDismiss()
        }}
      >
        {t('updateRequirement.later')}
      </VantriButton>
    </>
  )
  return (
    <BannerFrame palette="brand" icon={CircleArrowUp} actions={actions}>
      {date
        ? t('updateRequirement.recommendedMessageWithDate', { appName, date })
        : t('updateRequirement.recommendedMessage', { appName })}
    </BannerFrame>
  )
}

/** Shows the buttons for the next step of the update, such as downloading or restarting. */
function NextStep() {
  const { t } = useTranslation()
  const isReady = useAppUpdateState(isUpdateDownloaded)
  const isBusy = useAppUpdateState(isCheckingOrDownloadingUpdate)
  // Rounding inside the selector keeps the selected value at 41 while the progress goes from 41.2
  // to 41.4.
  const percent = useAppUpdateState(state => (state.percent === null ? null : Math.round(state.percent)))
  const helpUrl = useAppUpdateState(({ permissionHelpUrl }) => permissionHelpUrl)
  // The installer is a way out only when updates are blocked or the state counts as up to date
  // although an update is recommended. Otherwise null leads to the normal update button.
  const installerUrl = useAppUpdateState(state =>
    state.blocked || state.isUpToDate ? findInstallerUrl(state) : null,
  )
  const restart = t('updateRequirement.restartToUpdate')
  useEffect(() => {
    if (isReady) announce(restart)
  }, [isReady, restart])
  const buttonProps = { size: 'sm', variant: ButtonVariant.Default_300 } as const
  // The order of these checks sets the priority: a downloaded update can be installed even if a
  // help URL or an installer is available too, and the permission problem comes before the
  // installer.
  if (isReady) {
    return (
      <VantriButton {...buttonProps} onClick={installDownloadedUpdate}>
        {restart}
      </VantriButton>
    )
  }
  if (helpUrl !== null) {
    return (
      <>
        <VantriButton {...buttonProps} onClick={updateAnyway}>
          {t('updatePermissionBanner.updateAnyway')}
        </VantriButton>
        <VantriButton size="sm" variant={ButtonVariant.Default_200} onClick={() => openInNewTab(helpUrl)}>
          {t('updatePermissionBanner.howToFix')}
        </VantriButton>
      </>
    )
  }
  if (installerUrl) {
    return (
      <VantriButton {...buttonProps} onClick={() => openInNewTab(installerUrl)}>
        {t('updateRequirement.downloadInstaller')}
      </VantriButton>
    )
  }
  // While busy, a null percent means that no progress is known yet, so the label says it is
  // checking. Comparing with null matters, because 0 must already show as a download at 0 percent.
  return (
    <VantriButton {...buttonProps} disabled={isBusy} onClick={checkForUpdates}>
      {!isBusy
        ? t('updateRequirement.update')
        : percent === null
          ? t('updateCheck.checking')
          : t('updateRequirement.downloading', { percent })}
    </VantriButton>
  )
}
