// What the pages of a deployment may load, and whom they may speak to. Whoever serves them sends this along with
// every file, as `Content-Security-Policy`; a build lays it beside its pages.
import type { Deployment } from './deployment'

/** The service alone knows the PBXs; this port is what they have in common. */
export const PBX_PORT = 7443

export function composePagePolicy(deployment: Deployment): string {
  const { analytics, supportChat } = deployment
  const records = [...listValues(deployment.hosts), ...deployment.fileStorage]
  const exportFiles = deployment.exportFileDomains.map(domain => ` https://${domain} https://*.${domain}`)
  const telemetry = [
    ...listValues(deployment.crashReports),
    ...Object.values(deployment.cloudLog).flatMap(({ logHost, identityHost }) => [logHost, identityHost]),
    ...[analytics.us.ingestHost, analytics.uk.ingestHost, ...Object.values(analytics.flagHosts)],
  ]
  const chat = supportChat.bootstrapScript ? [supportChat.bootstrapScript, supportChat.siteUrl] : []
  const chatService = supportChat.bootstrapScript ? [supportChat.scrt2Url] : []
  return [
    "default-src 'self'",
    // The decoders of scanned documents are WebAssembly.
    `script-src 'self' 'wasm-unsafe-eval'${admit(chat)}`,
    `style-src 'self'${admit(chat)}`,
    `connect-src 'self' blob: wss://*:${PBX_PORT}${admit([...records, ...telemetry, ...chat, ...chatService])}${exportFiles.join('')}`,
    `img-src 'self' data: blob:${admit([...records, ...chat])}`,
    // A playlist may relay music from any host.
    `media-src 'self' blob: https:${admit(records)}`,
    // Frames hold a document while it is printed, and follow links that open the desktop app or save a file: the page
    // stays.
    `frame-src 'self' blob: vantri:${admit(chat)}${exportFiles.join('')}`,
    "object-src 'none'",
    "base-uri 'none'",
    "form-action 'self'",
    "frame-ancestors 'none'",
  ].join('; ')
}

const listValues = (groups: Record<string, Record<string, string>>) =>
  Object.values(groups).flatMap(group => Object.values(group))

/** Their origins, each once; a deployment leaves empty what it doesn't have. */
function admit(addresses: string[]): string {
  const origins = new Set(addresses.filter(Boolean).map(address => new URL(address).origin))
  return [...origins].map(origin => ` ${origin}`).join('')
}
