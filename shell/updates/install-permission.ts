// On macOS an update is written with the rights of the current user. Without write access to the folder of the app,
// each update would ask for an administrator's password. So the app explains how to fix that.
import { accessSync, constants } from 'node:fs'
import { dirname, join } from 'node:path'
import { app, dialog } from 'electron'
import { addBreadcrumb } from '../crash-reports'
import { deployment } from '../installation'
import { openExternally } from '../links'
import { logToMainPage } from '../log'
import { machine } from '../machine'
import { getMainWindow, sendToMainWindow } from '../main-window'

export const helpUrl = deployment.installPermissionHelp

let wasShown = false

export function isInstallPermissionMissing(): boolean {
  if (!app.isPackaged && process.env.VANTRI_FORCE_UPDATE_PERMISSION_MISSING === '1') return true
  if (machine.platform !== 'darwin') return false
  const bundle = join(dirname(app.getPath('exe')), '../..')
  // An app that runs from a disk image, or from the read-only copy that macOS makes of a download, can't be updated
  // with any permission.
  if (!bundle.endsWith('.app') || /^\/Volumes\/|\/AppTranslocation\//.test(bundle)) return false
  return !isWritable(bundle) || !isWritable(dirname(bundle))
}

function isWritable(path: string): boolean {
  try {
    accessSync(path, constants.W_OK)
    return true
  } catch {
    return false
  }
}

/**
 * Reports the problem to the page each time, and to the user once. Resolves to true if the user wants to update anyway.
 */
export async function confirmUpdateWithoutPermission(): Promise<boolean> {
  logToMainPage('Update install permission missing; skipping update check')
  addBreadcrumb('autoupdate', 'install-permission-missing')
  sendToMainWindow('update:permission-required', helpUrl)
  if (wasShown) return false
  wasShown = true
  try {
    return (await showPermissionDialog()) === 'Update Anyway'
  } catch (error) {
    logToMainPage(`Failed to show update permission dialog: ${error}`)
    return false
  }
}

async function showPermissionDialog(): Promise<string | undefined> {
  const buttons = ['How to Fix', 'Not Now', 'Update Anyway']
  const box = {
    type: 'warning' as const,
    title: `${app.name} Can't Update`,
    message: `${app.name} can't install updates on this Mac`,
    detail: `Because of how ${app.name} was installed, your Mac account doesn't have permission to update it, so every update would ask for an administrator password. Follow the steps in our help article, or share it with your IT team.

If you have an administrator password, choose Update Anyway to install this update now.`,
    buttons,
    defaultId: 0,
    cancelId: 1,
  }
  const window = getMainWindow()
  const { response } = await (window ? dialog.showMessageBox(window, box) : dialog.showMessageBox(box))
  if (response === 0) await openExternally(helpUrl)
  return buttons[response]
}
