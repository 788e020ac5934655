// Keeps foreign pages out of the app's windows, and gives their addresses to the system.
import { BrowserWindow, shell, type WebContents } from 'electron'
import { judgeNavigation, judgeNewWindow, toSystemAddress } from './addresses'
import { pageOrigin } from './installation'
import { log } from './log'
import { focusMainWindow, tellMainPage } from './main-window'

export async function openExternally(text: string): Promise<void> {
  const address = toSystemAddress(text)
  if (address) await shell.openExternal(address)
  else log(`Refused to open ${text}`)
}

/** By the page's own router: to load it anew would end a call. */
function openInMainWindow(path: string): void {
  tellMainPage('open-page', path || '/')
  focusMainWindow()
}

/** Holds a page, and whatever window it opens, to the app's own addresses. */
export function keepInApp(page: WebContents): void {
  page.on('will-navigate', (event, address) => {
    const verdict = judgeNavigation(address, pageOrigin)
    if (verdict === 'page') return
    event.preventDefault()
    if (verdict === 'system') openExternally(address).catch(console.error)
    // A window that was opened empty, to be led there.
    if (['', 'about:blank'].includes(page.getURL())) BrowserWindow.fromWebContents(page)?.close()
  })
  page.setWindowOpenHandler(({ url }) => {
    const verdict = judgeNewWindow(url, pageOrigin)
    if (verdict === 'system') openExternally(url).catch(console.error)
    if (verdict === 'main') openInMainWindow(url.slice(pageOrigin.length))
    if (verdict === 'window') return { action: 'allow' }
    if (verdict !== 'blank') return { action: 'deny' }
    return {
      action: 'allow',
      overrideBrowserWindowOptions: { frame: false, fullscreenable: false, backgroundColor: '#ffffff' },
    }
  })
}
