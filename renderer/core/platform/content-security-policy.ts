// Creates the content security policy, which defines the hosts that the pages can load from and connect to. The build
// writes it to a file. The web server must send it as `Content-Security-Policy` with every file.
import type { DeploymentSettings } from './deployment'

/** The port of all PBXs. Their hosts aren't known in advance. */
export const PBX_PORT = 7443

export function createContentSecurityPolicy(deployment: DeploymentSettings): string {
  const { analytics, supportChat } = deployment
  const recordHosts = [...listValues(deployment.hosts), ...deployment.fileStorage]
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
    // Image decoders for scanned documents use WebAssembly.
    `script-src 'self' 'wasm-unsafe-eval'${formatOrigins(chat)}`,
    `style-src 'self'${formatOrigins(chat)}`,
    `connect-src 'self' blob: wss://*:${PBX_PORT}${formatOrigins([...recordHosts, ...telemetry, ...chat, ...chatService])}${exportFiles.join('')}`,
    `img-src 'self' data: blob:${formatOrigins([...recordHosts, ...chat])}`,
    // Playlists can stream music from any host.
    `media-src 'self' blob: https:${formatOrigins(recordHosts)}`,
    // Frames are used for printing documents, for opening the desktop app and for downloading files without leaving the
    // page.
    `frame-src 'self' blob: vantri:${formatOrigins(chat)}${exportFiles.join('')}`,
    "object-src 'none'",
    "base-uri 'none'",
    "form-action 'self'",
    "frame-ancestors 'none'",
  ].join('; ')
}

const listValues = (groups: Record<string, Record<string, string>>) =>
  Object.values(groups).flatMap(group => Object.values(group))

/** Returns the distinct origins of the URLs, each after a space. URLs that the deployment leaves empty are skipped. */
function formatOrigins(urls: string[]): string {
  const origins = new Set(urls.filter(Boolean).map(url => new URL(url).origin))
  return [...origins].map(origin => ` ${origin}`).join('')
}
