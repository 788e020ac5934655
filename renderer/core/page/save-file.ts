import { showErrorToast } from '@/core/announcements/toasts'
import { appI18n } from '@/core/texts/app-i18n'
import { openInNewTab } from './new-tab'

/** Downloads a file with the given name. */
export function downloadBlob(file: Blob, name: string): void {
  const url = URL.createObjectURL(file)
  const link = document.createElement('a')
  link.href = url
  link.download = name
  link.click()
  URL.revokeObjectURL(url)
}

/** Downloads a fax or an image. The service names some PDFs ".tif", so their extension is corrected. */
export async function downloadBlobWithCorrectExtension(file: Blob, name: string): Promise<void> {
  const isPdf = (await file.slice(0, 5).text()) === '%PDF-'
  downloadBlob(file, isPdf ? name.replace(/\.tiff?$/i, '.pdf') : name)
}

/**
 * Downloads a file from another host with the given name. A plain link would replace the app with the file and end a
 * running call. If the host doesn't allow requests from the app, the file opens in a new tab. Resolves to false unless
 * the file was downloaded.
 */
export async function downloadFromUrl(url: string, name: string): Promise<boolean> {
  const response = await fetch(url, { credentials: 'omit' }).catch(() => undefined)
  const file = response?.ok ? await response.blob().catch(() => undefined) : undefined
  if (!response) openInNewTab(url)
  else if (file) downloadBlob(file, name)
  else showErrorToast({ message: appI18n.t('common.genericError') })
  return file !== undefined
}
