// Decides where addresses open that a page or another program wants to open.

/** Returns whether the address belongs to the app: a page or a blob of its origin. */
function isOwnAddress(address: string, appOrigin: string): boolean {
  const withoutBlob = address.replace(/^blob:/, '')
  return withoutBlob === appOrigin || withoutBlob.startsWith(`${appOrigin}/`)
}

const SYSTEM_SCHEMES = /^(https?|mailto|tel):/i

export function classifyNavigation(address: string, appOrigin: string): 'page' | 'system' | 'rejected' {
  if (isOwnAddress(address, appOrigin)) return 'page'
  return SYSTEM_SCHEMES.test(address) ? 'system' : 'rejected'
}

/**
 * Foreign pages never open in a window of the app, because they could use its bridge. The app's own pages open in the
 * main window: a second window would start a second softphone.
 */
export function classifyNewWindow(
  address: string,
  appOrigin: string,
): 'window' | 'blank' | 'main' | 'system' | 'rejected' {
  if (address === 'about:blank') return 'blank'
  const target = classifyNavigation(address, appOrigin)
  if (target !== 'page') return target
  return address.startsWith('blob:') ? 'window' : 'main'
}

/**
 * Schemes with which the system would run programs or open files. All others are allowed, because practice software has
 * schemes of its own.
 */
const DANGEROUS_SCHEMES = new Set([
  ...['javascript:', 'vbscript:', 'data:'],
  // These open files. For files on a server, the system would send the user's credentials.
  ...['file:', 'smb:', 'cifs:', 'afp:', 'nfs:', 'ftp:', 'ftps:', 'sftp:'],
  ...['dav:', 'davs:', 'dav+sd:', 'davs+sd:', 'webdav:', 'webdavs:'],
  // These wrap another address.
  ...['jar:', 'view-source:'],
  // These start tools of the system that accept commands.
  ...['shell:', 'search:', 'search-ms:', 'ms-msdt:', 'ms-officecmd:', 'ms-appinstaller:'],
  ...['ms-its:', 'its:', 'mk:', 'hcp:', 'applescript:', 'x-man-page:'],
])

/** Returns the normalized address, or `undefined` if it isn't a URL or could open a file or run a program. */
export function getSafeExternalUrl(text: string): string | undefined {
  if (!URL.canParse(text)) return undefined
  const { protocol, href } = new URL(text)
  // A scheme of one letter is a drive letter of Windows.
  return protocol.length <= 2 || DANGEROUS_SCHEMES.has(protocol) ? undefined : href
}

/** Returns whether the app handles this link when the operating system opens it: one of its own, or a phone number. */
export function isAppOrPhoneLink(text: string): boolean {
  return text.startsWith('vantri://') || text.startsWith('tel:')
}
