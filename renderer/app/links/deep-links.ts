// What becomes of a link that the system gives to the desktop app.
import { Logger } from '@/core/logging/logger'
import { isAllowedDeepLinkPath, sanitizeAppDeepLink, splitPath } from './app-path'
import { findShellRoute } from './shell-routes'

export interface DeepLinkOptions {
  /** Shows what is new. */
  onChangelog?: () => void
}

const logger = new Logger('DesktopIPC')

/** Follows the link inside the app, or refuses it. Nothing is shown of a refusal. */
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
    navigate(`/web-phone?number=${encodeURIComponent(decode(number))}`)
    return
  }
  const address = sanitizeAppDeepLink(url)
  if (address === null) {
    logger.warn('Ignored deep link', { reason: 'unsafe' })
    return
  }
  const { path } = splitPath(address)
  if (path === '/changelog') onChangelog?.()
  else if (isAllowedDeepLinkPath(address)) navigate(address)
  else {
    const route = findShellRoute(path)
    logger.warn('Ignored deep link', route ? { reason: 'outside-shell', route } : { reason: 'unknown' })
  }
}

/** Browsers hand on "(555) 123-4567" as "(555)%20123-4567": the digits between would be dialled, too. */
function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
