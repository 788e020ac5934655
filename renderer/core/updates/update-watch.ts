// Handles the shell's messages about updates, and checks for updates every few hours.
import { DesktopUpdateAnalyticsEvent } from '@/core/analytics/desktop-update-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { setShellMessageListener, waitForShellResponseOrNull } from '@/core/desktop/shell-link'
import { getShellBridge } from '@/core/platform/platform'
import type { AppUpdateFailure, LastInstallOutcome, UpdateRequirement } from '../../../bridge/updates'
import { checkForUpdates } from './update-actions'
import { classifyUpdateError } from './update-errors'
import {
  type AppUpdateState,
  changeAppUpdateState,
  getAppUpdateState,
  isCheckingOrDownloadingUpdate,
  isUpdateDownloaded,
} from './update-state'

const CHECK_INTERVAL_MS = 3 * 60 * 60_000
const DEFAULT_RESULT_DURATION_MS = 8_000

const NO_UPDATE = { step: 'none', version: null, percent: null } as const

let resultDurationMs = DEFAULT_RESULT_DURATION_MS

/** Changes how long the result of a check is displayed. Returns a function that restores the default. */
export function setUpdateCheckResultDuration(milliseconds: number): () => void {
  resultDurationMs = milliseconds
  return () => {
    resultDurationMs = DEFAULT_RESULT_DURATION_MS
  }
}

/**
 * Subscribes to the update messages of the shell, and checks for updates every few hours. Returns a function that stops
 * both. Does nothing in a browser.
 */
export function watchAppUpdates(): () => void {
  let resultTimer: ReturnType<typeof setTimeout> | undefined
  const trackedEvents = new Set<DesktopUpdateAnalyticsEvent>()

  const change = (changes: Partial<AppUpdateState>) => {
    clearTimeout(resultTimer)
    changeAppUpdateState(changes)
    if (!changes.checkResult) return
    resultTimer = setTimeout(() => {
      const state = getAppUpdateState()
      if (!isUpdateDownloaded(state) && !isCheckingOrDownloadingUpdate(state))
        changeAppUpdateState({ checkResult: null })
    }, resultDurationMs)
  }
  /** Tracks an event only once, although the same update is found by each check. */
  const trackOnce = (event: DesktopUpdateAnalyticsEvent, fields?: Record<string, string>) => {
    if (trackedEvents.has(event)) return
    trackedEvents.add(event)
    telemetry.track(AnalyticsNamespace.DESKTOP, event, fields)
  }
  const handleMissingPermission = (permissionHelpUrl: string) => {
    const state = getAppUpdateState()
    change({ permissionHelpUrl, checkResult: null, ...(isCheckingOrDownloadingUpdate(state) && NO_UPDATE) })
    trackOnce(DesktopUpdateAnalyticsEvent.UpdatePermissionRequired)
  }
  const handleRequirement = (requirement: UpdateRequirement | null) => {
    const currentRequirement = getAppUpdateState().requirement
    if (requirement && requirement.revision >= (currentRequirement?.revision ?? 0))
      changeAppUpdateState({ requirement })
  }

  const subscriptions = [
    setShellMessageListener('update:checking', () =>
      change({
        step: 'checking',
        version: null,
        percent: null,
        checkResult: null,
        isUpToDate: false,
        permissionHelpUrl: null,
      }),
    ),
    setShellMessageListener('update:available', ({ version }) => {
      change({
        step: 'available',
        version,
        percent: null,
        checkResult: null,
        isUpToDate: false,
        lastCheck: 'succeeded',
      })
      trackOnce(DesktopUpdateAnalyticsEvent.UpdateOffered, { to_version: version })
    }),
    setShellMessageListener('update:download-progress', ({ percent }) =>
      change({ step: 'downloading', percent, checkResult: null, isUpToDate: false }),
    ),
    setShellMessageListener('update:downloaded', ({ version }) => {
      change({
        step: 'downloaded',
        version,
        percent: 100,
        checkResult: null,
        isUpToDate: false,
        lastCheck: 'succeeded',
        blocked: null,
      })
      trackOnce(DesktopUpdateAnalyticsEvent.UpdateDownloaded, { to_version: version })
    }),
    setShellMessageListener('update:not-available', () =>
      change({
        ...NO_UPDATE,
        checkResult: 'upToDate',
        isUpToDate: true,
        lastCheck: 'succeeded',
        blocked: null,
      }),
    ),
    setShellMessageListener('update:error', (failure, text) => {
      console.error('Update error:', failure, text)
      change({ ...NO_UPDATE, checkResult: 'failed', lastCheck: 'failed' })
      trackOnce(DesktopUpdateAnalyticsEvent.UpdateFailed, { reason: classifyFailure(failure, text) })
    }),
    setShellMessageListener('update:blocked', (failure, text, downloadUrl) => {
      console.error('Update blocked:', failure, text)
      change({ ...NO_UPDATE, checkResult: null, blocked: { downloadUrl } })
      trackOnce(DesktopUpdateAnalyticsEvent.UpdateBlocked, { reason: classifyFailure(failure, text) })
    }),
    setShellMessageListener('update:requirement', handleRequirement),
    setShellMessageListener('update:permission-required', helpUrl => {
      handleMissingPermission(helpUrl)
      changeAppUpdateState({ permissionReports: getAppUpdateState().permissionReports + 1 })
    }),
  ]

  const shell = getShellBridge()?.updates
  let isWatching = true
  const request = async <Response>(
    response: Promise<Response> | undefined,
    handleResult: (response: Response) => void,
  ) => {
    const result = await waitForShellResponseOrNull(response, 'Failed to request the state of updates')
    if (result && isWatching) handleResult(result)
  }
  request(shell?.getInstallPermission(), permission => {
    if (permission?.missing) handleMissingPermission(permission.helpUrl)
  })
  request(shell?.getRequirement(), handleRequirement)
  request(shell?.getLastOutcome(), outcome => {
    if (!outcome) return
    changeAppUpdateState({ lastInstall: outcome })
    trackOutcome(outcome)
  })

  const checks = setInterval(checkForUpdates, CHECK_INTERVAL_MS)
  return () => {
    isWatching = false
    clearTimeout(resultTimer)
    clearInterval(checks)
    for (const unsubscribe of subscriptions) unsubscribe()
  }
}

function classifyFailure({ message }: AppUpdateFailure, text: string) {
  return classifyUpdateError(text || message)
}

function trackOutcome(outcome: LastInstallOutcome): void {
  const event =
    outcome.status === 'applied'
      ? DesktopUpdateAnalyticsEvent.UpdateApplied
      : DesktopUpdateAnalyticsEvent.UpdateNotApplied
  telemetry.track(AnalyticsNamespace.DESKTOP, event, {
    from_version: outcome.fromVersion,
    to_version: outcome.toVersion,
    running_version: outcome.runningVersion,
    quit_reason: outcome.quitReason,
    elevation_required: outcome.elevationRequired,
    user_is_admin: outcome.userIsAdmin,
    installer_result: outcome.installerResult,
  })
}
