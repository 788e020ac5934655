// The URLs of message files are signed and expire, while a thread may be open all day.
import { useState } from 'react'
import { showErrorToast } from '@/core/announcements/toasts'
import { saveFile } from '@/core/page/save-file'
import { appI18n } from '@/core/texts/app-i18n'

/** Returns a newly signed URL of a file, or undefined if there is none. */
export type FetchFileUrl = () => Promise<string | undefined>

/**
 * Returns the address to show an image from. A new signature alone does not change it, a failed download does.
 * `hasFailed` is true if the browser can't show the file at its renewed address either.
 */
export function useRenewableImageUrl(first: string, renew: FetchFileUrl | undefined) {
  const [{ address, isRenewed, hasFailed }, setOpened] = useState({
    address: first,
    isRenewed: false,
    hasFailed: false,
  })
  const onError = async () => {
    const next = isRenewed ? undefined : await renew?.()
    // Setting the same address would not load the image again, so no second error would be reported.
    const canRetry = next !== undefined && next !== address
    setOpened({ address: canRetry ? next : address, isRenewed: true, hasFailed: !canRetry })
  }
  return { address, hasFailed, onError }
}

/** Downloads an image. Resolves to false if that failed. */
export async function downloadImage(
  address: string,
  name: string,
  renew: FetchFileUrl | undefined,
): Promise<boolean> {
  const file = (await fetchFile(address)) ?? (await fetchFile(await renew?.()))
  if (file) saveFile(file, name)
  else showErrorToast({ message: appI18n.t('common.genericError') })
  return file !== undefined
}

async function fetchFile(address: string | undefined): Promise<Blob | undefined> {
  if (!address) return undefined
  try {
    // Bypasses the cache: the response for the `img` element was requested without CORS, so scripts can't read it.
    const response = await fetch(address, { credentials: 'omit', cache: 'reload' })
    return response.ok ? await response.blob() : undefined
  } catch {
    return undefined
  }
}
