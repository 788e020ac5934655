/*
 * Gives components the app version as state, with a placeholder until the promise has resolved.
 */
import { useEffect, useState } from 'react'
import { getAppVersion } from './platform'

const UNKNOWN_APP_VERSION = '?.?.?'

export function useAppVersion(): string {
  const [version, setVersion] = useState(UNKNOWN_APP_VERSION)
  useEffect(() => {
    getAppVersion().then(setVersion)
  }, [])
  return version
}
