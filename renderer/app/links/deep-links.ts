// Handles links that the operating system passes to the desktop app.
import { Logger } from '@/core/logging/logger'
import { isAllowedDeepLinkPath, sanitizeAppDeepLink, splitUrlAfterPath } from './app-path'
import { findUnlinkableRouteForPath } from './unlinkable-routes'

export interface DeepLinkOptions {
  /** Called for `vantri://changelog`. */
  onChangelog?: () => void
}

const logger = new Logger('DesktopIPC')

/** Opens the link inside the app. A rejected link is logged, but the user sees no message. */
export function handleDeepLink(
  url: string,
  navigate: (address: string) => void,
  { onChangelog }: DeepLinkOptions = {},
): void {
  if (!url) {
    logger.warn('Received empty deep link')
    return
  }
  const number = /^tel:\/{0,2}(.*)/s.exec(url)?.[1]
  if (number !== undefined) {
    navigate(`/web-phone?number=${encodeURIComponent(readTelLink(number))}`)
    return
  }
  const address = sanitizeAppDeepLink(url)
  if (address === null) {
    logger.warn('Ignored deep link', { reason: 'unsafe' })
    return
  }
  const { path } = splitUrlAfterPath(address)
  if (path === '/changelog') onChangelog?.()
  else if (isAllowedDeepLinkPath(address)) navigate(address)
  else {
    const route = findUnlinkableRouteForPath(path)
    logger.warn('Ignored deep link', route ? { reason: 'outside-shell', route } : { reason: 'unknown' })
  }
}

/** Returns the number of a `tel:` link as written, without parameters. */
function readTelLink(text: string): string {
  return decode(text).replace(/[;?].*/s, '')
}

/** Browsers encode "(555) 123-4567" as "(555)%20123-4567". The digits of "%20" would be dialed, too. */
function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
