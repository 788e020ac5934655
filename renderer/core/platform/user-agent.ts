const OTHER_DEVICES =
  /Mobi|Android|iPhone|iPad|iPod|Silk|Kindle|PlayBook|BlackBerry|BB10|Windows Phone|Smart-?TV|Tizen|Web0S|webOS|CrKey|HbbTV|AppleTV|PlayStation|Xbox|Nintendo/i

/** Returns whether the browser runs on a computer, and not on a phone, tablet, television or game console. */
export function isDesktopUserAgent(agent = navigator.userAgent): boolean {
  return !OTHER_DEVICES.test(agent)
}

/** Returns the browser. Edge and the desktop app count as Chrome, because they are based on it. */
export function getBrowserFamily(agent = navigator.userAgent): 'chrome' | 'firefox' | 'safari' {
  if (/Firefox\//.test(agent)) return 'firefox'
  return /Safari\//.test(agent) && !/Chrom/.test(agent) ? 'safari' : 'chrome'
}
