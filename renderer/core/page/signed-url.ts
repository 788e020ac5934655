// Stored files have signed URLs that expire. Each response with the record of a file contains a new URL.
import { useState } from 'react'

/** Returns the URL without query and hash, which identifies the file. */
export function fileIdentity(address: string): string {
  return address.replace(/[?#].*/s, '')
}

/**
 * Returns the URL for opening a file. A new signature doesn't change it, so playback isn't interrupted. After an error,
 * the next URL replaces it.
 */
export function useSignedUrl(newest: string) {
  const [opened, setOpened] = useState({ address: newest, hasFailed: false })
  const isAnotherFile = fileIdentity(newest) !== fileIdentity(opened.address)
  if (isAnotherFile || (opened.hasFailed && newest !== opened.address)) {
    setOpened({ address: newest, hasFailed: false })
  }
  return { ...opened, fail: () => setOpened({ address: opened.address, hasFailed: true }) }
}
