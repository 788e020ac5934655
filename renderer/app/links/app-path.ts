// Decides which addresses of the app a link from outside may open. All others are rejected.
import { matchPath } from 'react-router'

/** First path segments that a link from outside may open. */
const TARGETS = [
  'calls',
  'missed-calls',
  'voicemails',
  'messaging',
  'faxes',
  'contacts',
  'users',
  'call-analytics',
  'web-phone',
  'reporting',
  'settings',
  'hotels',
  'admin',
  'status',
  'schedules',
  'integrations',
]

const TARGET_ALIASES: Record<string, string> = { analytics: 'call-analytics' }

/**
 * Addresses below `/settings/` that redirect to other pages. In all others with three segments, the third one names a
 * section of a page.
 */
const MOVED_SETTINGS = [
  'users/:userId',
  'user-groups/add',
  'messaging-groups/:groupId',
  'switchboards/:extensionDialPlan',
  'devices/:deviceId',
  'sound-clips/:soundClipId',
  'music-on-hold/:playlistId',
  'phone-numbers/:phoneNumberId',
  'hotels/settings',
  'hotels/wakeup',
  'hotels/wakeup-history',
].map(path => `/settings/${path}`)

/**
 * Returns `text` as an address inside the app, with a slash before its path and none after it. Null if it is unsafe.
 */
export function sanitizeAppPath(text: string): string | null {
  const { path, rest } = splitUrlAfterPath(text)
  const segments = path.replace(/^\//, '').replace(/\/$/, '').split('/')
  const isRoot = segments.length === 1 && segments[0] === ''
  if (!isRoot && !segments.every(isSafeSegment)) return null
  return /[\s<>"'`\\]/.test(rest) ? null : `/${segments.join('/')}${rest}`
}

/**
 * Returns the address that a `vantri:` link opens in the app, or null if the link is invalid or unsafe. Doesn't check
 * whether links may open that page.
 */
export function sanitizeAppDeepLink(url: string): string | null {
  const link = /^vantri:(?:\/\/)?/i.exec(url)
  const appPath = link && sanitizeAppPath(url.slice(link[0].length))
  if (!appPath) return null
  const { path, rest } = splitUrlAfterPath(appPath)
  const [first = '', ...others] = path.slice(1).split('/')
  const target = first.toLowerCase()
  return convertSettingsSection([TARGET_ALIASES[target] ?? target, ...others], rest)
}

export function isAllowedDeepLinkPath(address: string): boolean {
  const [first = ''] = splitUrlAfterPath(address).path.slice(1).split('/')
  return first === '' || TARGETS.includes(first)
}

/** Splits an address into its path and the rest: query and fragment. */
export function splitUrlAfterPath(address: string): { path: string; rest: string } {
  const end = address.search(/[?#]/)
  return end < 0 ? { path: address, rest: '' } : { path: address.slice(0, end), rest: address.slice(end) }
}

/** Converts `/settings/profile/desktop-app` to `/settings/profile#desktop-app`, a section of that page. */
function convertSettingsSection(segments: string[], rest: string): string {
  const path = `/${segments.join('/')}`
  const [target, page, section] = segments
  const isSection = target === 'settings' && section !== undefined && segments.length === 3
  if (!isSection || MOVED_SETTINGS.some(pattern => matchPath(pattern, path))) return path + rest
  return `/settings/${page}${rest}${rest.includes('#') ? '' : `#${section}`}`
}

function isSafeSegment(segment: string): boolean {
  if (!/^[\w.~%@+=,-]+$/.test(segment)) return false
  try {
    return !['.', '..'].includes(decodeURIComponent(segment))
  } catch {
    return false
  }
}
