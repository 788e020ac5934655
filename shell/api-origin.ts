// The service answers the web app alone, so the pages of the app come to it under the web app's name.

/** The web app of the region and environment whose service has this address. */
export function findWebAppOrigin(address: string, fallback: string): string {
  if (!URL.canParse(address)) return fallback
  const { protocol, hostname } = new URL(address)
  return `${protocol}//${hostname.replace(/^api/, 'app')}`
}

export function allowOrigin(headers: Record<string, string[]>, origin: string): Record<string, string[]> {
  const others = Object.entries(headers).filter(
    ([name]) => name.toLowerCase() !== 'access-control-allow-origin',
  )
  return { ...Object.fromEntries(others), 'Access-Control-Allow-Origin': [origin] }
}
