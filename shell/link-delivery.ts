// Receives the links that the operating system opens with the app, and sends them to the main window.
import { app } from 'electron'
import { DeepLinks, findDeepLink } from './deep-links'
import { logToMainPage } from './log'
import { focusMainWindow, getMainWindow, mainWindowEvents, sendToMainWindow } from './main-window'
import { registerRequestHandler } from './messages'
import { isQuitting, scheduleRestartAfterQuit } from './shutdown'

const links = new DeepLinks(findDeepLink(process.argv.slice(1)), link => sendToMainWindow('deep-link', link))

/** Sends a link to the main page. If the app is quitting, restarts it with the link. */
export function sendLinkToPage(link: string, delayMs: number): void {
  if (isQuitting()) {
    scheduleRestartAfterQuit(link)
    return
  }
  links.deliver(link, delayMs)
  const window = getMainWindow()
  if (window?.isMinimized()) window.restore()
}

/** Must be called before the app is ready: macOS first starts the app and then reports the link. */
export function listenForAppLinks(): void {
  app.on('open-url', (event, link) => {
    event.preventDefault()
    logToMainPage(`Received deep link on macOS: ${link}`)
    sendLinkToPage(link, 1_250)
  })
  // macOS starts no second process. It activates the running one, even while that is quitting.
  app.on('activate', () => isQuitting() && scheduleRestartAfterQuit())
  registerRequestHandler('deep-link:take-launch-url', () => links.consumeLink())
  mainWindowEvents.on('pageUnloaded', () => links.handlePageUnload())
}

/**
 * The process of a second launch quits immediately. This instance handles its link, after a restart if it is already
 * quitting.
 */
export function registerSecondLaunchHandler(): void {
  app.on('second-instance', (_event, commandLine) => {
    logToMainPage('Received second-instance event.')
    if (isQuitting()) scheduleRestartAfterQuit()
    const link = findDeepLink(commandLine)
    if (link) {
      logToMainPage(`Received deep link on Windows/Linux: ${link}`)
      sendLinkToPage(link, 750)
    }
    focusMainWindow()
  })
}
