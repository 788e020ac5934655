// Asks before a quit or a reload cuts off a call, and lets every page end its calls before a quit.
import { setTimeout as pause } from 'node:timers/promises'
import { app, BrowserWindow, dialog } from 'electron'
import { hasLiveSoftphoneCall } from './call-rules'
import { log } from './log'
import { getMainWindow, getOrCreateMainWindow, setQuitting } from './main-window'
import { tellAllWindows } from './messages'
import { variables } from './window-variables'

const TIME_TO_HANG_UP_MS = 500

let isConfirmed = false
let isAsking = false

/** Nobody waits for an asynchronous handler: the quit is stopped, and asked for again once it may go ahead. */
export async function guardQuit(event: { preventDefault(): void }): Promise<void> {
  if (isConfirmed || !app.isReady()) return
  event.preventDefault()
  await askAndQuit()
}

/** Ends the app. False when somebody would rather go on with a call: then nothing was prepared for the end. */
export async function askAndQuit(prepare = () => {}): Promise<boolean> {
  if (isAsking) return false
  isAsking = true
  try {
    if (!(await mayQuit())) return false
    prepare()
    await endCalls()
    return true
  } finally {
    isAsking = false
  }
}

/** Windows ends its programs without asking them to quit, so a call has to hold it up. */
export function guardSessionEnd(event: { preventDefault(): void }): void {
  if (!hasLiveSoftphoneCall(variables.get('CallList'))) return
  event.preventDefault()
  app.quit()
}

/** The calls go with the page of the main window. */
export async function reloadWindow(window: BrowserWindow | null, isFresh: boolean): Promise<void> {
  if (!window || isAsking) return
  isAsking = true
  try {
    const mayReload =
      window !== getMainWindow() ||
      (await mayEndCalls(window, {
        detail: 'Reloading the application will end your call. Are you sure you want to reload?',
        consent: 'Reload Anyway',
      }))
    if (!mayReload || window.isDestroyed()) return
    if (isFresh) window.webContents.reloadIgnoringCache()
    else window.webContents.reload()
  } finally {
    isAsking = false
  }
}

async function mayQuit(): Promise<boolean> {
  const window = await getOrCreateMainWindow()
  if (!window || window.isDestroyed()) return false
  return mayEndCalls(window, {
    detail: 'Closing the application will end your call. Are you sure you want to close?',
    consent: 'Close Anyway',
  })
}

async function mayEndCalls(
  window: BrowserWindow,
  { detail, consent }: { detail: string; consent: string },
): Promise<boolean> {
  if (!hasLiveSoftphoneCall(variables.get('CallList'))) return true
  if (window.isMinimized()) window.restore()
  window.show()
  window.focus()
  await pause(100)
  const cancel = 0
  const answer = dialog.showMessageBoxSync(window, {
    type: 'warning',
    title: 'Active Call in Progress',
    message: 'You have an active call in progress',
    detail,
    buttons: ['Cancel', consent],
    defaultId: cancel,
    cancelId: cancel,
  })
  return answer !== cancel
}

async function endCalls(): Promise<void> {
  log('User confirmed quit, ending active softphone calls...')
  setQuitting()
  tellAllWindows('end-all-softphone-calls')
  await pause(TIME_TO_HANG_UP_MS)
  isConfirmed = true
  for (const window of BrowserWindow.getAllWindows()) {
    // A window goes with the page that has opened it.
    if (!window.isDestroyed()) window.destroy()
  }
  app.quit()
}
