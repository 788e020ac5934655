// Asks before a quit or a reload cuts off a call or loses unsaved changes, and lets every page end its calls before a
// quit.
import { setTimeout as pause } from 'node:timers/promises'
import { app, BrowserWindow, dialog, type WebContents } from 'electron'
import { hasLiveSoftphoneCall } from './call-rules'
import { enterStage, hasReached } from './life'
import { log } from './log'
import { getMainWindow, getOrCreateMainWindow } from './main-window'
import { tellAllWindows } from './messages'
import { variables } from './window-variables'

const TIME_TO_HANG_UP_MS = 500

const QUIT = {
  detail: 'Closing the application will end your call. Are you sure you want to close?',
  consent: 'Close Anyway',
}
const RELOAD = {
  detail: 'Reloading the application will end your call. Are you sure you want to reload?',
  consent: 'Reload Anyway',
}

let isAsking = false
/** The page that the user has just agreed to reload. */
let confirmedPage: WebContents | undefined

/** Nobody waits for an asynchronous handler: the quit is stopped, and asked for again once it may go ahead. */
export async function guardQuit(event: { preventDefault(): void }): Promise<void> {
  if (hasReached('closingWindows') || !app.isReady()) return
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

/** A call ends with the page of the main window. */
export async function reloadWindow(window: BrowserWindow | null, isFresh: boolean): Promise<void> {
  if (!window || isAsking) return
  isAsking = true
  try {
    const page = window.webContents
    if (endsCall(page)) {
      await bringForward(window)
      if (window.isDestroyed() || !confirmEndOfCalls(window, RELOAD)) return
      confirmedPage = page
      page.once('did-navigate', () => {
        confirmedPage = undefined
      })
    }
    if (isFresh) page.reloadIgnoringCache()
    else page.reload()
  } finally {
    isAsking = false
  }
}

/** Asks in place of a page that wants to stay. Electron itself would keep the page without a question. */
export function guardUnload(event: { preventDefault(): void }, page: WebContents): void {
  const window = BrowserWindow.fromWebContents(page)
  if (!window) return
  const mayLeave =
    page === confirmedPage ||
    (endsCall(page) ? confirmEndOfCalls(window, RELOAD) : confirmLossOfChanges(window))
  if (mayLeave) event.preventDefault()
}

function endsCall(page: WebContents): boolean {
  return page === getMainWindow()?.webContents && hasLiveSoftphoneCall(variables.get('CallList'))
}

async function mayQuit(): Promise<boolean> {
  const window = await getOrCreateMainWindow()
  if (!window || window.isDestroyed()) return false
  if (!endsCall(window.webContents)) return true
  await bringForward(window)
  return !window.isDestroyed() && confirmEndOfCalls(window, QUIT)
}

async function bringForward(window: BrowserWindow): Promise<void> {
  if (window.isMinimized()) window.restore()
  window.show()
  window.focus()
  await pause(100)
}

function confirmEndOfCalls(window: BrowserWindow, texts: { detail: string; consent: string }): boolean {
  return confirm(window, {
    title: 'Active Call in Progress',
    message: 'You have an active call in progress',
    ...texts,
  })
}

function confirmLossOfChanges(window: BrowserWindow): boolean {
  return confirm(window, {
    title: 'Unsaved Changes',
    message: 'You have unsaved changes',
    detail: 'Are you sure you want to leave this page? Your changes may be lost.',
    consent: 'Leave Anyway',
  })
}

/** Blocks the shell until the user has answered. */
function confirm(
  window: BrowserWindow,
  { consent, ...texts }: Record<'title' | 'message' | 'detail' | 'consent', string>,
): boolean {
  const cancel = 0
  const answer = dialog.showMessageBoxSync(window, {
    type: 'warning',
    ...texts,
    buttons: ['Cancel', consent],
    defaultId: cancel,
    cancelId: cancel,
  })
  return answer !== cancel
}

async function endCalls(): Promise<void> {
  log('User confirmed quit, ending active softphone calls...')
  enterStage('endingCalls')
  tellAllWindows('end-all-softphone-calls')
  await pause(TIME_TO_HANG_UP_MS)
  enterStage('closingWindows')
  for (const window of BrowserWindow.getAllWindows()) {
    // A window goes with the page that has opened it.
    if (!window.isDestroyed()) window.destroy()
  }
  app.quit()
}
