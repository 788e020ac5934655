// Asks for confirmation before quitting or reloading would end a call or lose unsaved changes. Before the app quits, all
// pages can end their calls.
import { setTimeout as pause } from 'node:timers/promises'
import { app, BrowserWindow, dialog, type WebContents } from 'electron'
import { hasLiveSoftphoneCall } from './call-rules'
import { logToMainPage } from './log'
import { getMainWindow, getOrCreateMainWindow } from './main-window'
import { broadcastToWindows } from './messages'
import { enterShutdownStage, hasReachedShutdownStage, isQuitting } from './shutdown'
import { sharedVariableStore } from './window-variables'

const HANG_UP_DELAY_MS = 500

const QUIT = {
  detail: 'Closing the application will end your call. Are you sure you want to close?',
  confirmLabel: 'Close Anyway',
}
const RELOAD = {
  detail: 'Reloading the application will end your call. Are you sure you want to reload?',
  confirmLabel: 'Reload Anyway',
}

let isConfirming = false
/** The page whose reload the user has just confirmed. */
let confirmedPage: WebContents | undefined

/**
 * Electron doesn't wait for asynchronous handlers. So this one cancels the quit, and quits again after the
 * confirmation.
 */
export async function guardQuit(event: { preventDefault(): void }): Promise<void> {
  if (hasReachedShutdownStage('closingWindows') || !app.isReady()) return
  event.preventDefault()
  if (await confirmQuit()) await endCallsAndQuit()
}

/** Resolves to whether the app may quit. Asks the user if that would end a call or lose unsaved changes. */
export async function confirmQuit(): Promise<boolean> {
  if (isConfirming || isQuitting()) return false
  isConfirming = true
  try {
    const window = await getOrCreateMainWindow()
    if (!window || window.isDestroyed()) return false
    if (!wouldQuitLoseWork()) return true
    await focusWindow(window)
    if (window.isDestroyed()) return false
    return wouldEndCall(window.webContents) ? confirmEndOfCalls(window, QUIT) : confirmLossOfChanges(window)
  } finally {
    isConfirming = false
  }
}

/** Returns whether quitting would end a call or lose unsaved changes. */
export function wouldQuitLoseWork(): boolean {
  return (
    hasLiveSoftphoneCall(sharedVariableStore.get('CallList')) || sharedVariableStore.get('HasUnsavedWork')
  )
}

/**
 * Windows ends programs at shutdown without a `before-quit` event, so a call or unsaved changes must delay the shutdown.
 */
export function guardSystemShutdown(event: { preventDefault(): void }): void {
  if (!wouldQuitLoseWork()) return
  event.preventDefault()
  app.quit()
}

/** Reloads a window. Asks first if that would end a call. */
export async function confirmAndReloadWindow(window: BrowserWindow | null, isFresh: boolean): Promise<void> {
  if (!window || isConfirming || isQuitting()) return
  isConfirming = true
  try {
    const page = window.webContents
    if (wouldEndCall(page)) {
      await focusWindow(window)
      if (window.isDestroyed() || !confirmEndOfCalls(window, RELOAD)) return
      confirmedPage = page
      page.once('did-navigate', () => {
        confirmedPage = undefined
      })
    }
    if (isFresh) page.reloadIgnoringCache()
    else page.reload()
  } finally {
    isConfirming = false
  }
}

/**
 * Asks the user whether to leave a page that has prevented its unloading. Electron itself would stay on the page
 * without asking.
 */
export function handlePreventedUnload(event: { preventDefault(): void }, page: WebContents): void {
  const window = BrowserWindow.fromWebContents(page)
  if (!window) return
  const canLeave =
    page === confirmedPage ||
    (wouldEndCall(page) ? confirmEndOfCalls(window, RELOAD) : confirmLossOfChanges(window))
  if (canLeave) event.preventDefault()
}

function wouldEndCall(page: WebContents): boolean {
  return page === getMainWindow()?.webContents && hasLiveSoftphoneCall(sharedVariableStore.get('CallList'))
}

async function focusWindow(window: BrowserWindow): Promise<void> {
  if (window.isMinimized()) window.restore()
  window.show()
  window.focus()
  await pause(100)
}

function confirmEndOfCalls(window: BrowserWindow, texts: { detail: string; confirmLabel: string }): boolean {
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
    confirmLabel: 'Leave Anyway',
  })
}

/** Blocks the main process until the user has answered. */
function confirm(
  window: BrowserWindow,
  { confirmLabel, ...texts }: Record<'title' | 'message' | 'detail' | 'confirmLabel', string>,
): boolean {
  const cancel = 0
  const clickedButton = dialog.showMessageBoxSync(window, {
    type: 'warning',
    ...texts,
    buttons: ['Cancel', confirmLabel],
    defaultId: cancel,
    cancelId: cancel,
  })
  return clickedButton !== cancel
}

/** Quits the app without asking. Does nothing if it is already quitting. */
export async function endCallsAndQuit(): Promise<void> {
  if (isQuitting()) return
  logToMainPage('User confirmed quit, ending active softphone calls...')
  enterShutdownStage('endingCalls')
  broadcastToWindows('end-all-softphone-calls')
  await pause(HANG_UP_DELAY_MS)
  enterShutdownStage('closingWindows')
  for (const window of BrowserWindow.getAllWindows()) {
    // Destroying a window also destroys the windows that its page has opened.
    if (!window.isDestroyed()) window.destroy()
  }
  app.quit()
}
