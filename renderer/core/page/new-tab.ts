/** Opens an address outside the app; the page there cannot reach back and is not told where it was opened. */
export function openInNewTab(url: string | null | undefined): void {
  if (!url) return
  const opened = window.open(url, '_blank', 'noopener,noreferrer')
  if (opened) opened.opener = null
}
