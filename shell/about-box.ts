/*
 * Shows the app's name, version and environment: on macOS in the system's about panel, elsewhere
 * in a message box that can also copy these details. The icon is looked up only for the message
 * box.
 */
import { app, type BrowserWindow, clipboard, dialog } from 'electron'
import { version } from './installation'
import { machine } from './machine'
import { getCurrentChannel } from './updates/release-channels'
import { formatElectronAndSystem, formatVersion } from './version-texts'

export async function showAboutDialog(window?: BrowserWindow): Promise<void> {
  const environment = formatElectronAndSystem(machine, process.versions.electron)
  const shownVersion = formatVersion(version, getCurrentChannel())
  if (machine.platform === 'darwin') {
    app.setAboutPanelOptions({ applicationVersion: shownVersion, version: '', credits: environment })
    app.showAboutPanel()
    return
  }
  const options = {
    title: `About ${app.name}`,
    message: app.name,
    detail: `Version ${shownVersion}\n${environment}`,
    ...(await findIcon()),
    buttons: ['OK', 'Copy version'],
    defaultId: 0,
    cancelId: 0,
    noLink: true,
  }
  const { response } = await (window
    ? dialog.showMessageBox(window, options)
    : dialog.showMessageBox(options))
  // Closing the box without a button also gives 0, the `cancelId`, so only the second button,
  // index 1, goes on to copy.
  if (response === 0) return
  clipboard
    .writeText(`${app.name} ${shownVersion} (${environment})`)
    .catch(error => console.error('Failed to copy version to clipboard', error))
}

async function findIcon() {
  try {
    return { icon: await app.getFileIcon(app.getPath('exe'), { size: 'large' }) }
  } catch {
    // Spread into the options, this adds no `icon`, so the box opens without one.
    return {}
  }
}
