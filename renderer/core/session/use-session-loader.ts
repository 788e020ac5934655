import { useAtomValue } from 'jotai'
import { useCallback, useEffect, useMemo } from 'react'
import { hasLoadedSession, isSessionLoadingAtom, loadSession, reloadSession } from './load-session'
import { useApi } from './use-api'
import { userSessionDataAtom } from './user-session-record'

interface SessionLoaderOptions {
  /** A page that starts with a kept session has it loaded anew, once. */
  canAutoRefresh?: boolean
}

/** The whole session and what loads and changes it. Whoever reads little of it takes `useUserSession`. */
export function useSessionLoader({ canAutoRefresh = false }: SessionLoaderOptions = {}) {
  const api = useApi()
  const session = useAtomValue(userSessionDataAtom)
  const isLoading = useAtomValue(isSessionLoadingAtom)
  const { pbxId } = session

  /** Chooses a PBX. Rejects when its session cannot be loaded. */
  const getUserSessionDependencies = useCallback(
    (pbx: { id: number }, mayEnter?: () => Promise<void>): Promise<boolean> =>
      loadSession(api, pbx.id, mayEnter),
    [api],
  )
  useEffect(() => {
    if (canAutoRefresh && pbxId !== undefined && !hasLoadedSession()) void reloadSession(api, pbxId)
  }, [canAutoRefresh, pbxId, api])

  return useMemo(
    () => ({
      ...session,
      isReady: session.pbx !== undefined,
      isLoading,
      getUserSessionDependencies,
    }),
    [session, isLoading, getUserSessionDependencies],
  )
}
