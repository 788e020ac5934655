import { appI18n } from '@/core/texts/app-i18n'
import { openInNewTab } from './new-tab'
import { showErrorToast } from './toasts'

/** Hands a file to the browser, which saves it under this name. */
export function saveFile(file: Blob, name: string): void {
  const address = URL.createObjectURL(file)
  const link = document.createElement('a')
  link.href = address
  link.download = name
  link.click()
  URL.revokeObjectURL(address)
}

/**
 * Saves a file of another host under this name. A link alone would open it in place of the app, and a call would
 * end with the page. Where the host lets no page read the file, a new tab has it.
 */
export async function saveFileFrom(address: string, name: string): Promise<void> {
  const response = await fetch(address, { credentials: 'omit' }).catch(() => undefined)
  const file = response?.ok ? await response.blob().catch(() => undefined) : undefined
  if (!response) openInNewTab(address)
  else if (file) saveFile(file, name)
  else showErrorToast({ message: appI18n.t('common.genericError') })
}
