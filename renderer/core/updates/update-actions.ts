// Actions for updates of the desktop app. They do nothing in a browser.
import { DesktopUpdateAnalyticsEvent } from '@/core/analytics/desktop-update-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { getShellBridge } from '@/core/platform/platform'
import {
  changeAppUpdateState,
  getAppUpdateState,
  isCheckingOrDownloadingUpdate,
  isUpdateDownloaded,
} from './update-state'

export function checkForUpdates(): void {
  const bridge = getShellBridge()
  if (!bridge || isCheckingOrDownloadingUpdate(getAppUpdateState())) return
  // The state stays `downloaded` until the shell reports that it has started a new check.
  changeAppUpdateState({ checkResult: null })
  bridge.updates.check()
}

/** Starts an update even if the user has no permission to install it. The system then asks for an administrator. */
export function updateAnyway(): void {
  const bridge = getShellBridge()
  if (!bridge || isCheckingOrDownloadingUpdate(getAppUpdateState())) return
  changeAppUpdateState({ checkResult: null })
  telemetry.track(AnalyticsNamespace.DESKTOP, DesktopUpdateAnalyticsEvent.UpdatePermissionBypassed)
  bridge.updates.checkIgnoringInstallPermission()
}

/** Quits the app and installs the downloaded update. Does nothing if there is none. */
export function installDownloadedUpdate(): void {
  if (isUpdateDownloaded(getAppUpdateState())) getShellBridge()?.updates.quitAndInstall()
}
