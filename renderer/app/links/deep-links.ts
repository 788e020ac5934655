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
    navigate(`/web-phone?number=${encodeURIComponent(readTelNumber(number))}`)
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

/** Keypad digits of the letters A to Z. */
const KEYPAD_DIGITS = '22233344455566677778889999'

/** Returns the number of a `tel:` link without parameters and extension, and with digits for "1-800-FLOWERS". */
function readTelNumber(text: string): string {
  const number = decode(text)
    .replace(/[;?].*/s, '')
    // An "x" inside a word is a letter of the number.
    .replace(/(?<![a-z])(?:ext(?:ension)?\.?|x|#)\s*\d+\s*$/i, '')
    .trim()
  if (!/\d/.test(number)) return number
  return number.replace(/[a-z]/gi, letter => KEYPAD_DIGITS.charAt(Number.parseInt(letter, 36) - 10))
}

/** Browsers encode "(555) 123-4567" as "(555)%20123-4567". The digits of "%20" would be dialed, too. */
function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
