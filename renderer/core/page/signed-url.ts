// Stored files have signed URLs that expire. Each response with the record of a file contains a new URL.
import { useState } from 'react'

/** Returns the URL without query and hash, which identifies the file. */
export function fileIdentity(url: string): string {
  return url.replace(/[?#].*/s, '')
}

/**
 * Returns the URL for opening a file. A new signature doesn't change it, so playback isn't interrupted. After an error,
 * the next URL replaces it.
 */
export function useStableSignedUrl(latestUrl: string) {
  const [openedFile, setOpenedFile] = useState({ url: latestUrl, hasFailed: false })
  const isAnotherFile = fileIdentity(latestUrl) !== fileIdentity(openedFile.url)
  if (isAnotherFile || (openedFile.hasFailed && latestUrl !== openedFile.url)) {
    setOpenedFile({ url: latestUrl, hasFailed: false })
  }
  return { ...openedFile, handleError: () => setOpenedFile({ url: openedFile.url, hasFailed: true }) }
}
