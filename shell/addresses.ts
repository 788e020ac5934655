// Where the addresses lead that a page, or somebody else, wants to have opened.

/** An address of the app itself, made by it or served under its origin. */
function isOwnAddress(address: string, appOrigin: string): boolean {
  const bare = address.replace(/^blob:/, '')
  return bare === appOrigin || bare.startsWith(`${appOrigin}/`)
}

const FOR_THE_SYSTEM = /^(https?|mailto|tel):/i

export function judgeNavigation(address: string, appOrigin: string): 'page' | 'system' | 'refused' {
  if (isOwnAddress(address, appOrigin)) return 'page'
  return FOR_THE_SYSTEM.test(address) ? 'system' : 'refused'
}

/**
 * A foreign page never gets a window of the app: it would hold the bridge. Nor does a second whole app, with a
 * softphone of its own: its pages open in the main window.
 */
export function judgeNewWindow(
  address: string,
  appOrigin: string,
): 'window' | 'blank' | 'main' | 'system' | 'refused' {
  if (address === 'about:blank') return 'blank'
  const verdict = judgeNavigation(address, appOrigin)
  if (verdict !== 'page') return verdict
  return address.startsWith('blob:') ? 'window' : 'main'
}

/** Programs and files that the system would run or fetch by themselves. Any other scheme may be a practice's. */
const DANGEROUS_SCHEMES = new Set([
  ...['javascript:', 'vbscript:', 'data:'],
  // Files, also those of a server, which the system would sign in to with the person's own name.
  ...['file:', 'smb:', 'cifs:', 'afp:', 'nfs:', 'ftp:', 'ftps:', 'sftp:'],
  ...['dav:', 'davs:', 'dav+sd:', 'davs+sd:', 'webdav:', 'webdavs:'],
  // Around any other address.
  ...['jar:', 'view-source:'],
  // Tools of the system that take commands.
  ...['shell:', 'search:', 'search-ms:', 'ms-msdt:', 'ms-officecmd:', 'ms-appinstaller:'],
  ...['ms-its:', 'its:', 'mk:', 'hcp:', 'applescript:', 'x-man-page:'],
])

/** The address as the system may have it; none for what is no URL or could run something. */
export function toSystemAddress(text: string): string | undefined {
  if (!URL.canParse(text)) return undefined
  const { protocol, href } = new URL(text)
  // A scheme of a single letter is a drive of Windows.
  return protocol.length <= 2 || DANGEROUS_SCHEMES.has(protocol) ? undefined : href
}

/** A link that the operating system gives to the app. */
export function isDeepLink(text: string): boolean {
  return text.startsWith('vantri://') || text.startsWith('tel:')
}
