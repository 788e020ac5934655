// Moves the session to another PBX without a sign-out.
import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, ToastDisposition } from '@/core/events/process-updated'
import { appToaster } from '@/core/page/toasts'
import type { PbxSummary } from '@/core/service/pbxes'
import { isSignedIn } from '@/core/session/auth-state'
import { loadSession } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { createUserLogger } from '@/core/session/use-logger'
import { appI18n } from '@/core/texts/app-i18n'
import { isAnyTabOnCall } from '@/telephony/calls/other-tabs'
import { setModalState } from '@/ui/dialog/modal-state'
import { recordRecentPbx } from '../pbx-choice/recent-pbxs'

class CallInProgress extends Error {}

const WARNING_MS = 5_000
const NO_ACCESS = [403, 404]

const logger = createUserLogger('usePbxSwitchExecutor')

/** What follows the user's choice of a PBX. */
export async function executePbxSwitch(pbx: PbxSummary): Promise<void> {
  if (await refuseDuringCall()) return
  logger.info('Confirmed switch to pbx, switching now...')
  telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.PbxSwitched)
  recordRecentPbx(pbx)
  await switchPbx(pbx)
}

/**
 * Resolves once the user has read how it went, to whether the PBX is set. A switch that was followed by another one
 * shows nothing.
 */
export async function switchPbx({ id, name }: PbxSummary): Promise<boolean> {
  try {
    const isSet = await loadSession(getApiFamilies(), id, stayDuringCall)
    if (!isSet) return false
  } catch (error) {
    if (isSignedIn() && !(error instanceof CallInProgress)) warnOfFailedSwitch(error)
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

/** Another PBX would cut off whoever is on the line: says so, and answers whether there is a call. */
export async function refuseDuringCall(): Promise<boolean> {
  const hasCall = await isAnyTabOnCall()
  if (hasCall) {
    logger.info('Cannot switch PBX while a call is in progress')
    setModalState('callInProgressModal', { open: true })
  }
  return hasCall
}

/** Somebody may have called while the other PBX was loading. */
async function stayDuringCall(): Promise<void> {
  if (await refuseDuringCall()) throw new CallInProgress()
}

/** Takes the failed answer of the service, or whatever else went wrong. */
export function warnOfFailedSwitch(error: unknown): void {
  const status = typeof error === 'object' && error !== null && 'status' in error ? error.status : undefined
  const isRefused = NO_ACCESS.some(refusal => refusal === status)
  showSwitchWarning(
    appI18n.t('pbxQuerySwitch.warning.inaccessible.title'),
    appI18n.t(isRefused ? 'pbxQuerySwitch.warning.inaccessible.description' : 'common.genericError'),
  )
}

export function showSwitchWarning(title: string, description: string): void {
  appToaster.create({ type: 'warning', title, description, duration: WARNING_MS, closable: true })
}
