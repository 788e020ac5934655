// Actions for updates of the desktop app. They do nothing in a browser.
import { DesktopUpdateAnalyticsEvent } from '@/core/analytics/desktop-update-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { getBridge } from '@/core/platform/platform'
import { changeUpdateState, isUpdateDownloaded, isUpdateInProgress, readUpdateState } from './update-state'

export function checkForUpdates(): void {
  const bridge = getBridge()
  if (!bridge || isUpdateInProgress(readUpdateState())) return
  // The state stays `downloaded` until the shell reports that it has started a new check.
  changeUpdateState({ news: null })
  bridge.updates.check()
}

/** Starts an update even if the user has no permission to install it. The system then asks for an administrator. */
export function updateAnyway(): void {
  const bridge = getBridge()
  if (!bridge || isUpdateInProgress(readUpdateState())) return
  changeUpdateState({ news: null })
  telemetry.track(AnalyticsNamespace.DESKTOP, DesktopUpdateAnalyticsEvent.UpdatePermissionBypassed)
  bridge.updates.checkIgnoringInstallPermission()
}

export function installUpdate(): void {
  if (isUpdateDownloaded(readUpdateState())) getBridge()?.updates.quitAndInstall()
}
