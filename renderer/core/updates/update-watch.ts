// Handles the shell's messages about updates, and checks for updates every few hours.
import { DesktopUpdateAnalyticsEvent } from '@/core/analytics/desktop-update-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { unwrapShellResponse, watchShellMessage } from '@/core/desktop/shell-link'
import { getShellBridge } from '@/core/platform/platform'
import type { AppUpdateFailure, LastInstallOutcome, UpdateRequirement } from '../../../bridge/updates'
import { checkForUpdates } from './update-actions'
import { classifyUpdateError } from './update-errors'
import {
  type AppUpdateState,
  changeAppUpdateState,
  getAppUpdateState,
  isAppUpdateInProgress,
  isUpdateDownloaded,
} from './update-state'

const CHECK_EVERY_MS = 3 * 60 * 60_000
const NEWS_MS = 8_000

const NOTHING_FOUND = { step: 'none', version: null, percent: null } as const

let newsMs = NEWS_MS

/** Changes how long the result of a check is displayed. Returns a function that restores the default. */
export function setUpdateCheckResultDuration(milliseconds: number): () => void {
  newsMs = milliseconds
  return () => {
    newsMs = NEWS_MS
  }
}

/** Subscribes to the update messages of the shell. Returns a function that unsubscribes. Does nothing in a browser. */
export function watchAppUpdates(): () => void {
  let newsTimer: ReturnType<typeof setTimeout> | undefined
  const counted = new Set<DesktopUpdateAnalyticsEvent>()

  const change = (changes: Partial<AppUpdateState>) => {
    clearTimeout(newsTimer)
    changeAppUpdateState(changes)
    if (!changes.news) return
    newsTimer = setTimeout(() => {
      const state = getAppUpdateState()
      if (!isUpdateDownloaded(state) && !isAppUpdateInProgress(state)) changeAppUpdateState({ news: null })
    }, newsMs)
  }
  /** Tracks an event only once, although the same update is found by each check. */
  const countOnce = (event: DesktopUpdateAnalyticsEvent, fields?: Record<string, string>) => {
    if (counted.has(event)) return
    counted.add(event)
    telemetry.track(AnalyticsNamespace.DESKTOP, event, fields)
  }
  const takeMissingPermission = (permissionHelpUrl: string) => {
    const state = getAppUpdateState()
    change({ permissionHelpUrl, news: null, ...(isAppUpdateInProgress(state) && NOTHING_FOUND) })
    countOnce(DesktopUpdateAnalyticsEvent.UpdatePermissionRequired)
  }
  const takeRequirement = (requirement: UpdateRequirement | null) => {
    const held = getAppUpdateState().requirement
    if (requirement && requirement.revision >= (held?.revision ?? 0)) changeAppUpdateState({ requirement })
  }

  const endings = [
    watchShellMessage('update:checking', () =>
      change({
        step: 'checking',
        version: null,
        percent: null,
        news: null,
        isUpToDate: false,
        permissionHelpUrl: null,
      }),
    ),
    watchShellMessage('update:available', ({ version }) => {
      change({
        step: 'available',
        version,
        percent: null,
        news: null,
        isUpToDate: false,
        lastCheck: 'succeeded',
      })
      countOnce(DesktopUpdateAnalyticsEvent.UpdateOffered, { to_version: version })
    }),
    watchShellMessage('update:download-progress', ({ percent }) =>
      change({ step: 'downloading', percent, news: null, isUpToDate: false }),
    ),
    watchShellMessage('update:downloaded', ({ version }) => {
      change({
        step: 'downloaded',
        version,
        percent: 100,
        news: null,
        isUpToDate: false,
        lastCheck: 'succeeded',
        blocked: null,
      })
      countOnce(DesktopUpdateAnalyticsEvent.UpdateDownloaded, { to_version: version })
    }),
    watchShellMessage('update:not-available', () =>
      change({
        ...NOTHING_FOUND,
        news: 'upToDate',
        isUpToDate: true,
        lastCheck: 'succeeded',
        blocked: null,
      }),
    ),
    watchShellMessage('update:error', (failure, text) => {
      console.error('Update error:', failure, text)
      change({ ...NOTHING_FOUND, news: 'failed', lastCheck: 'failed' })
      countOnce(DesktopUpdateAnalyticsEvent.UpdateFailed, { reason: classify(failure, text) })
    }),
    watchShellMessage('update:blocked', (failure, text, downloadUrl) => {
      console.error('Update blocked:', failure, text)
      change({ ...NOTHING_FOUND, news: null, blocked: { downloadUrl } })
      countOnce(DesktopUpdateAnalyticsEvent.UpdateBlocked, { reason: classify(failure, text) })
    }),
    watchShellMessage('update:requirement', takeRequirement),
    watchShellMessage('update:permission-required', helpUrl => {
      takeMissingPermission(helpUrl)
      changeAppUpdateState({ permissionAnswers: getAppUpdateState().permissionAnswers + 1 })
    }),
  ]

  const shell = getShellBridge()?.updates
  let isWatching = true
  const ask = async <Answer>(answer: Promise<Answer> | undefined, take: (answer: Answer) => void) => {
    const told = await unwrapShellResponse(answer, 'Failed to ask for the state of updates')
    if (told && isWatching) take(told)
  }
  ask(shell?.getInstallPermission(), permission => {
    if (permission?.missing) takeMissingPermission(permission.helpUrl)
  })
  ask(shell?.getRequirement(), takeRequirement)
  ask(shell?.getLastOutcome(), outcome => {
    if (!outcome) return
    changeAppUpdateState({ lastInstall: outcome })
    countOutcome(outcome)
  })

  const checks = setInterval(checkForUpdates, CHECK_EVERY_MS)
  return () => {
    isWatching = false
    clearTimeout(newsTimer)
    clearInterval(checks)
    for (const end of endings) end()
  }
}

function classify({ message }: AppUpdateFailure, text: string) {
  return classifyUpdateError(text || message)
}

function countOutcome(outcome: LastInstallOutcome): void {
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
