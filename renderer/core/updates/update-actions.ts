// What can be done about updates of the desktop app. In a browser it comes to nothing.
import { DesktopUpdateAnalyticsEvent } from '@/core/analytics/desktop-update-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { getBridge } from '@/core/platform/platform'
import { changeUpdateState, isUpdateDownloaded, isUpdateUnderWay, readUpdateState } from './update-state'

export function checkForUpdates(): void {
  const bridge = getBridge()
  if (!bridge || isUpdateUnderWay(readUpdateState())) return
  // A release that is ready stays on offer until the shell says that it looks anew.
  changeUpdateState({ news: null })
  bridge.updates.check()
}

/** Also where this account may not write: the system will ask for an administrator. */
export function updateAnyway(): void {
  const bridge = getBridge()
  if (!bridge || isUpdateUnderWay(readUpdateState())) return
  changeUpdateState({ news: null })
  telemetry.track(AnalyticsNamespace.DESKTOP, DesktopUpdateAnalyticsEvent.UpdatePermissionBypassed)
  bridge.updates.checkIgnoringInstallPermission()
}

export function restartIntoUpdate(): void {
  if (isUpdateDownloaded(readUpdateState())) getBridge()?.updates.quitAndInstall()
}
