const OTHER_DEVICES =
  /Mobi|Android|iPhone|iPad|iPod|Silk|Kindle|PlayBook|BlackBerry|BB10|Windows Phone|Smart-?TV|Tizen|Web0S|webOS|CrKey|HbbTV|AppleTV|PlayStation|Xbox|Nintendo/i

/** Whether a browser runs on a computer, and not on a phone, a tablet, a television or a console. */
function isDesktopUserAgent(agent = navigator.userAgent): boolean {
  return !OTHER_DEVICES.test(agent)
}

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
