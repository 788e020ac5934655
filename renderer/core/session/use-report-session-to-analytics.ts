/*
 * Waits for three things before it starts analytics: a logged-in user, a loaded PBX and the
 * details of this build. The details are fetched once per mount into state, while the user and the
 * PBX come from the session. `initAnalytics` runs again whenever one of these values changes.
 */
import { useEffect, useState } from 'react'
import { initAnalytics } from '@/core/analytics/analytics-session'
import { Logger } from '@/core/logging/logger'
import { getAppVersion, getShellBridge } from '@/core/platform/platform'
import { getPartnerIdFromShell } from './partner-key'
import { useAuthentication } from './use-authentication'
import { useUserSession } from './use-user-session'

type Build = Awaited<ReturnType<typeof getBuildDetails>>

const UNKNOWN_CHANNEL = 'Unknown Channel Name'
const UNKNOWN_VERSION = 'Unknown App Version'

const logger = new Logger('UserState')

/** Sends the user, the PBX and the release of the app to product analytics. */
export function useReportSessionToAnalytics(): void {
  const pbx = useUserSession(session => session.pbx)
  const sessionUser = useUserSession(session => session.sessionUser)
  // An expired session is still stored, so its existence doesn't mean that the user is signed in.
  const { isUserLoggedIn } = useAuthentication()
  const [build, setBuild] = useState<Build>()
  useEffect(() => {
    let isMounted = true
    // A result that arrives after unmounting is dropped.
    getBuildDetails().then(details => isMounted && setBuild(details))
    return () => {
      isMounted = false
    }
  }, [])
  useEffect(() => {
    if (isUserLoggedIn && pbx && build) initAnalytics({ pbx, sessionUser, ...build })
  }, [isUserLoggedIn, pbx, sessionUser, build])
}

async function getBuildDetails() {
  const bridge = getShellBridge()
  const getChannel = async (request: (() => Promise<string | null>) | undefined) => {
    if (!bridge) return 'web'
    // A missing, failed or empty answer becomes the unknown channel, so a failed request doesn't
    // make `Promise.all` reject.
    return (await request?.().catch(() => null)) || UNKNOWN_CHANNEL
  }
  const [channel, buildChannel, appVersion, partnerId] = await Promise.all([
    getChannel(bridge?.channels.getCurrentChannel),
    getChannel(bridge?.channels.getBuildEnv),
    getAppVersion().catch(error => {
      logger.warn('Failed to get app version:', { error })
      return UNKNOWN_VERSION
    }),
    getPartnerIdFromShell(),
  ])
  // A null id gives no release line, an empty one the default line, and another id is the line
  // itself. `partner` is empty in the first two cases, so only `releaseLine` tells them apart.
  const releaseLine = partnerId === null ? undefined : partnerId || 'vantri'
  return { channel, buildChannel, appVersion, partner: partnerId ?? '', releaseLine }
}
