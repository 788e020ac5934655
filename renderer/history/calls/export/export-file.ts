import { saveFile } from '@/core/page/save-file'

/** Only from the storage of the service: one of these domains, or a host below it. */
export function isAllowedDownload(address: string, domains: readonly string[]): boolean {
  const url = URL.parse(address)
  return (
    url?.protocol === 'https:' &&
    domains.some(domain => url.host === domain || url.host.endsWith(`.${domain}`))
  )
}

const DOWNLOAD_STARTS_WITHIN_MS = 60_000

/**
 * A link that is followed may take the place of the page, and a call would end with it: so the file is fetched. Where
 * the storage lets no page read it, a frame follows the link. Tells whether there was a file.
 */
export async function saveExport(address: string, name: string): Promise<boolean> {
  const response = await fetch(address, { credentials: 'omit' }).catch(() => undefined)
  if (response) {
    const file = response.ok ? await response.blob().catch(() => undefined) : undefined
    if (file) saveFile(file, name)
    return file !== undefined
  }
  const frame = document.createElement('iframe')
  frame.hidden = true
  frame.src = address
  document.body.append(frame)
  setTimeout(() => frame.remove(), DOWNLOAD_STARTS_WITHIN_MS)
  return true
}
