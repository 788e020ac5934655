import { downloadBlob } from '@/core/page/save-file'

/** Returns whether the file is in the storage of the service: on one of these domains or a subdomain. */
export function isAllowedExportUrl(fileUrl: string, domains: readonly string[]): boolean {
  const url = URL.parse(fileUrl)
  return (
    url?.protocol === 'https:' &&
    domains.some(domain => url.host === domain || url.host.endsWith(`.${domain}`))
  )
}

const DOWNLOAD_STARTS_WITHIN_MS = 60_000

/**
 * Saves the file, and resolves to false if that failed. It is fetched, because following the link could replace the
 * page and end a call. If the storage doesn't allow scripts to read the file, a hidden frame opens the link.
 */
export async function downloadCallsExport(fileUrl: string, name: string): Promise<boolean> {
  const response = await fetch(fileUrl, { credentials: 'omit' }).catch(() => undefined)
  if (response) {
    const file = response.ok ? await response.blob().catch(() => undefined) : undefined
    if (file) downloadBlob(file, name)
    return file !== undefined
  }
  const frame = document.createElement('iframe')
  frame.hidden = true
  frame.src = fileUrl
  document.body.append(frame)
  setTimeout(() => frame.remove(), DOWNLOAD_STARTS_WITHIN_MS)
  return true
}
