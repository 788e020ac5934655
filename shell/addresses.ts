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

/** A foreign page never gets a window of the app: it would hold the bridge. */
export function judgeNewWindow(
  address: string,
  appOrigin: string,
): 'window' | 'blank' | 'system' | 'refused' {
  if (address === 'about:blank') return 'blank'
  const verdict = judgeNavigation(address, appOrigin)
  return verdict === 'page' ? 'window' : verdict
}

/** Programs and files that the system would run or fetch by themselves. */
const DANGEROUS_SCHEMES = ['file:', 'javascript:', 'vbscript:', 'data:', 'smb:', 'afp:', 'nfs:']

/** The address as the system may have it; none for what is no URL or could run something. */
export function toSystemAddress(text: string): string | undefined {
  if (!URL.canParse(text)) return undefined
  const { protocol, href } = new URL(text)
  // A scheme of a single letter is a drive of Windows.
  return protocol.length <= 2 || DANGEROUS_SCHEMES.includes(protocol) ? undefined : href
}

/** A link that the operating system gives to the app. */
export function isDeepLink(text: string): boolean {
  return text.startsWith('vantri://') || text.startsWith('tel:')
}
