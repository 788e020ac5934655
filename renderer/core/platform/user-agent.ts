const OTHER_DEVICES =
  /Mobi|Android|iPhone|iPad|iPod|Silk|Kindle|PlayBook|BlackBerry|BB10|Windows Phone|Smart-?TV|Tizen|Web0S|webOS|CrKey|HbbTV|AppleTV|PlayStation|Xbox|Nintendo/i

/** Whether a browser runs on a computer, and not on a phone, a tablet, a television or a console. */
export function isDesktopUserAgent(agent = navigator.userAgent): boolean {
  return !OTHER_DEVICES.test(agent)
}

/** Edge and the desktop app are built on Chrome. */
export function getBrowserName(agent = navigator.userAgent): 'chrome' | 'firefox' | 'safari' {
  if (/Firefox\//.test(agent)) return 'firefox'
  return /Safari\//.test(agent) && !/Chrom/.test(agent) ? 'safari' : 'chrome'
}
