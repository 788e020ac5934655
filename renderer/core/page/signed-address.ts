// Files of the storage have addresses that are signed for a while, and anew whenever their record is read.
import { useState } from 'react'

/** Up to the query an address names its file. */
export function fileIdentity(address: string): string {
  return address.replace(/[?#].*/s, '')
}

/**
 * The address to open a file by. It stays while it is only signed anew, so that nobody is interrupted; once it has
 * failed, the next one takes its place.
 */
export function useSignedAddress(newest: string) {
  const [opened, setOpened] = useState({ address: newest, hasFailed: false })
  const isAnotherFile = fileIdentity(newest) !== fileIdentity(opened.address)
  if (isAnotherFile || (opened.hasFailed && newest !== opened.address)) {
    setOpened({ address: newest, hasFailed: false })
  }
  return { ...opened, fail: () => setOpened({ address: opened.address, hasFailed: true }) }
}
