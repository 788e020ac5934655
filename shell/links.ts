// Keeps foreign pages out of the app's windows, and opens their addresses with the system.
import { BrowserWindow, shell, type WebContents } from 'electron'
import { classifyNavigation, classifyNewWindow, getSafeExternalUrl } from './addresses'
import { pageOrigin } from './installation'
import { logToMainPage } from './log'
import { focusMainWindow, sendToMainWindow } from './main-window'

export async function openExternally(text: string): Promise<void> {
  const address = getSafeExternalUrl(text)
  if (address) await shell.openExternal(address)
  else logToMainPage(`Refused to open ${text}`)
}

/** The page's router opens the path, because reloading the page would end a call. */
function openInMainWindow(path: string): void {
  sendToMainWindow('open-page', path || '/')
  focusMainWindow()
}

/** Restricts a page, and the windows that it opens, to the app's own addresses. */
export function restrictNavigation(page: WebContents): void {
  page.on('will-navigate', (event, address) => {
    const target = classifyNavigation(address, pageOrigin)
    if (target === 'page') return
    event.preventDefault()
    if (target === 'system') openExternally(address).catch(console.error)
    // The page has opened an empty window to navigate it to this address.
    if (['', 'about:blank'].includes(page.getURL())) BrowserWindow.fromWebContents(page)?.close()
  })
  page.setWindowOpenHandler(({ url }) => {
    const target = classifyNewWindow(url, pageOrigin)
    if (target === 'system') openExternally(url).catch(console.error)
    if (target === 'main') openInMainWindow(url.slice(pageOrigin.length))
    if (target === 'window') return { action: 'allow' }
    if (target !== 'blank') return { action: 'deny' }
    return {
      action: 'allow',
      overrideBrowserWindowOptions: { frame: false, fullscreenable: false, backgroundColor: '#ffffff' },
    }
  })
}
