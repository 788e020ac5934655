// Connects the desk phones to the page of the main window.
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { app, dialog } from 'electron'
import { reportException } from './crash-reports'
import { type DeskPhoneModule, DeskPhones } from './desk-phones'
import { deployment } from './installation'
import { getMainWindow, sendToMainWindow } from './main-window'
import { registerMessageHandler, removeMessageHandler } from './messages'

const { module: moduleName, applicationKey } = deployment.deskPhones

export const deskPhoneConnection = new DeskPhones({
  load: loadModule,
  applicationKey,
  registerHandler: registerMessageHandler,
  removeHandler: removeMessageHandler,
  sendToPage: sendToMainWindow,
  report: (error, details) => reportException(error, { tags: { source: 'yealink' }, ...details }),
  warnOfMissingModule,
})

/**
 * Loads the vendor's module. An installed app stores it outside of its archive, because the system can't load native
 * code from an archive.
 */
function loadModule(): DeskPhoneModule {
  const folders = app.isPackaged
    ? [join(process.resourcesPath, 'app.asar.unpacked/'), import.meta.url]
    : [import.meta.url]
  let lastError: unknown
  for (const folder of folders) {
    try {
      return createRequire(folder)(moduleName)
    } catch (error) {
      lastError = error
    }
  }
  throw lastError
}

function warnOfMissingModule(): void {
  const window = getMainWindow()
  if (app.isPackaged || !window) return
  dialog.showMessageBox(window, {
    type: 'warning',
    title: 'Yealink Device Support Unavailable',
    message:
      'The Yealink device SDK could not be loaded. Yealink desk phone and headset integration is disabled for this run.',
    detail: `The native binding is likely missing or failed to compile. Try: npm rebuild ${moduleName}`,
    buttons: ['OK'],
  })
}
