import { isDesktopUserAgent } from '@/core/platform/user-agent'

/** Returns the platform whose installer fits this device, or null if there is none. */
export function getDesktopPlatform(
  agent = navigator.userAgent,
  touchPoints = navigator.maxTouchPoints ?? 0,
): 'mac' | 'windows' | null {
  if (!isDesktopUserAgent(agent)) return null
  // Some tablets identify as a Macintosh, but only they have a touch screen.
  if (/Macintosh/i.test(agent)) return touchPoints > 1 ? null : 'mac'
  return agent.includes('Windows') ? 'windows' : null
}
