import { isDesktopUserAgent } from '@/core/platform/user-agent'

/** The computer that an installer can be offered for, if this is one. */
export function getDesktopPlatform(
  agent = navigator.userAgent,
  touchPoints = navigator.maxTouchPoints ?? 0,
): 'mac' | 'windows' | null {
  if (!isDesktopUserAgent(agent)) return null
  // A tablet may call itself a Macintosh; the computer has no touch screen.
  if (/Macintosh/i.test(agent)) return touchPoints > 1 ? null : 'mac'
  return agent.includes('Windows') ? 'windows' : null
}
