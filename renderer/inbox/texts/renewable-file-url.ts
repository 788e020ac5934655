// The URLs of message files are signed and expire, while a thread may be open all day.
import { useState } from 'react'
import { showErrorToast } from '@/core/announcements/toasts'
import { downloadBlobWithCorrectExtension } from '@/core/page/save-file'
import { appI18n } from '@/core/texts/app-i18n'

/** Returns a newly signed URL of a file, or undefined if there is none. */
export type FetchFileUrl = () => Promise<string | undefined>

/**
 * Returns the address to show an image from. It stays the same when `newest` only has a new signature, and is renewed
 * when the image fails to load. `hasFailed` is true if the browser can't show the file at its renewed address either.
 * If the service didn't return a renewed address, the image is loaded again once `newest` changes.
 */
export function useRenewableImageUrl(newest: string, renew: FetchFileUrl | undefined) {
  const [{ address, isRenewed, newestAtFailure }, setOpened] = useState<OpenedImage>({ address: newest })
  if (!isRenewed && newestAtFailure !== undefined && newestAtFailure !== newest)
    setOpened({ address: newest })
  const onError = async () => {
    const next = isRenewed ? undefined : await renew?.()
    // Setting the same address would not load the image again, so no second error would be reported.
    const canRetry = next !== undefined && next !== address
    if (canRetry) setOpened({ address: next, isRenewed: true })
    else setOpened({ address, isRenewed: isRenewed || next !== undefined, newestAtFailure: newest })
  }
  return { address, hasFailed: newestAtFailure !== undefined, onError }
}

interface OpenedImage {
  address: string
  isRenewed?: boolean
  /** The newest address at the time when the image failed to load. The image loads again once there is a newer one. */
  newestAtFailure?: string
}

/** Downloads an image. Resolves to false if that failed. */
export async function downloadImage(
  address: string,
  name: string,
  renew: FetchFileUrl | undefined,
): Promise<boolean> {
  const file = (await fetchFile(address)) ?? (await fetchFile(await renew?.()))
  if (file) await downloadBlobWithCorrectExtension(file, name)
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
