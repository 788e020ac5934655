import { useAtomValue } from 'jotai'
import { useCallback, useEffect, useMemo } from 'react'
import {
  hasStartedLoadingSession,
  isSessionLoadingAtom,
  reloadSession,
  selectPbxAndLoadSession,
} from './load-session'
import { useApi } from './use-api'
import { userSessionDataAtom } from './user-session-record'

interface SessionLoaderOptions {
  /** Reloads a stored session once after the page has loaded. */
  canAutoRefresh?: boolean
}

/**
 * Returns the whole session, whether it is loading, and a function that selects a PBX and loads its session. To read
 * single fields, use `useUserSession`.
 */
export function useSessionState({ canAutoRefresh = false }: SessionLoaderOptions = {}) {
  const api = useApi()
  const session = useAtomValue(userSessionDataAtom)
  const isLoading = useAtomValue(isSessionLoadingAtom)
  const { pbxId } = session

  /** Selects a PBX and loads its session. Rejects if that fails. The user then stays on the previous PBX. */
  const getUserSessionDependencies = useCallback(
    (pbx: { id: number }, confirmSwitch?: () => Promise<void>): Promise<boolean> =>
      selectPbxAndLoadSession(api, pbx.id, confirmSwitch),
    [api],
  )
  useEffect(() => {
    if (canAutoRefresh && pbxId !== undefined && !hasStartedLoadingSession()) void reloadSession(api, pbxId)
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
