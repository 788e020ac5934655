import { isDesktopApp } from '@/core/platform/platform'

/** Opens an address outside the app; the page there cannot reach back and is not told where it was opened. */
export function openInNewTab(url: string | null | undefined): void {
  if (!url) return
  const opened = window.open(url, '_blank', 'noopener,noreferrer')
  if (opened) opened.opener = null
}

/**
 * Opens an address that takes a while to find. Browsers block a tab that opens seconds after the click, so an empty one
 * opens at once. Resolves to false if the browser has blocked that too.
 */
export async function openFoundInNewTab(findUrl: () => Promise<string>): Promise<boolean> {
  // The desktop app blocks no windows, and hands the address to the system's browser.
  if (isDesktopApp()) {
    openInNewTab(await findUrl())
    return true
  }
  const tab = window.open('', '_blank')
  if (!tab) return false
  tab.opener = null
  const url = await findUrl()
  if (tab.closed) return true
  // A link inside the tab, unlike its `location`, doesn't tell where it was opened.
  const link = tab.document.createElement('a')
  link.rel = 'noreferrer'
  link.href = url
  link.click()
  return true
}
