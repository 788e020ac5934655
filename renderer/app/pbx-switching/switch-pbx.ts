// Switches the session to another PBX without signing out.
import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { appToaster } from '@/core/announcements/toasts'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, ToastDisposition } from '@/core/events/process-updated'
import type { PbxSummary } from '@/core/service/pbxes'
import { isSignedIn } from '@/core/session/auth-state'
import { selectPbxAndLoadSession } from '@/core/session/load-session'
import { hasUnsavedWorkInOtherTab } from '@/core/session/unsaved-work'
import { getApiFamilies } from '@/core/session/use-api'
import { createUserLogger } from '@/core/session/use-logger'
import { appI18n } from '@/core/texts/app-i18n'
import { isAnyTabOnCall } from '@/telephony/calls/other-tabs'
import { confirmLossOfChanges } from '@/ui/dialog/confirm-loss-of-changes'
import { setModalState } from '@/ui/dialog/modal-state'
import { recordRecentPbx } from '../pbx-choice/recent-pbxs'

class CallInProgress extends Error {}

const WARNING_MS = 5_000
const NO_ACCESS_STATUSES = [403, 404]

const logger = createUserLogger('usePbxSwitchExecutor')

/** Switches to the PBX that the user has selected, unless there is a call. */
export async function executePbxSwitch(pbx: PbxSummary): Promise<void> {
  if (await showCallInProgressModalIfOnCall()) return
  // This tab has already asked about its own form.
  await switchAfterChangesConfirmation(hasUnsavedWorkInOtherTab(), async () => {
    logger.info('Confirmed switch to pbx, switching now...')
    telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.PbxSwitched)
    recordRecentPbx(pbx)
    await switchPbx(pbx)
  })
}

/** Calls `startSwitch`. If there is unsaved work, the user must confirm first, since all tabs switch. */
export async function switchAfterChangesConfirmation(
  hasUnsavedWork: Promise<boolean>,
  startSwitch: () => Promise<void>,
): Promise<void> {
  if (await hasUnsavedWork) confirmLossOfChanges(() => void startSwitch())
  else await startSwitch()
}

/**
 * Shows the result in a toast, and resolves to whether the PBX was switched. If another switch has followed, the first
 * one shows nothing.
 */
export async function switchPbx({ id, name }: PbxSummary): Promise<boolean> {
  try {
    const isSet = await selectPbxAndLoadSession(getApiFamilies(), id, assertNoCall)
    if (!isSet) return false
  } catch (error) {
    if (isSignedIn() && !(error instanceof CallInProgress)) showPbxSwitchError(error)
    return false
  }
  EmitterService.emit(PROCESS_UPDATED, {
    disposition: ToastDisposition.Success,
    domain: 'GENERAL',
    operation: 'switchedPbx',
    message: name,
  })
  return true
}

/** Returns whether there is a call. If so, shows that the PBX can't be switched, because that would end the call. */
export async function showCallInProgressModalIfOnCall(): Promise<boolean> {
  const hasCall = await isAnyTabOnCall()
  if (hasCall) {
    logger.info('Cannot switch PBX while a call is in progress')
    setModalState('callInProgressModal', { open: true })
  }
  return hasCall
}

/** Throws if a call started while the other PBX was loading. */
async function assertNoCall(): Promise<void> {
  if (await showCallInProgressModalIfOnCall()) throw new CallInProgress()
}

/** Shows why a switch failed. `error` is an error response of the service or any other error. */
export function showPbxSwitchError(error: unknown): void {
  const status = typeof error === 'object' && error !== null && 'status' in error ? error.status : undefined
  const hasNoAccess = NO_ACCESS_STATUSES.some(noAccessStatus => noAccessStatus === status)
  showPbxSwitchWarningToast(
    appI18n.t('pbxQuerySwitch.warning.inaccessible.title'),
    appI18n.t(hasNoAccess ? 'pbxQuerySwitch.warning.inaccessible.description' : 'common.genericError'),
  )
}

export function showPbxSwitchWarningToast(title: string, description: string): void {
  appToaster.create({ type: 'warning', title, description, duration: WARNING_MS, closable: true })
}
