import { isDesktopApp } from '@/core/platform/platform'

/** Opens an external URL in a new tab, which gets neither access to this page nor its URL. */
export function openInNewTab(url: string | null | undefined): void {
  if (!url) return
  const opened = window.open(url, '_blank', 'noopener,noreferrer')
  if (opened) opened.opener = null
}

/**
 * Opens a URL that must be fetched first. Browsers block tabs that open seconds after a click, so an empty tab opens
 * immediately. Resolves to false if the browser has blocked that too.
 */
export async function openFetchedUrlInNewTab(fetchUrl: () => Promise<string>): Promise<boolean> {
  // The desktop app doesn't block windows. It opens the URL in the default browser.
  if (isDesktopApp()) {
    openInNewTab(await fetchUrl())
    return true
  }
  const tab = window.open('', '_blank')
  if (!tab) return false
  tab.opener = null
  const url = await fetchUrl()
  if (tab.closed) return true
  // Unlike setting `location`, a link with `noreferrer` doesn't send the URL of this page.
  const link = tab.document.createElement('a')
  link.rel = 'noreferrer'
  link.href = url
  link.click()
  return true
}
