import { getDefaultStore, useAtomValue } from 'jotai'
import { useCallback, useEffect, useMemo } from 'react'
import type { Extension } from '@/core/service/extensions'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { hasLoadedSession, isSessionLoadingAtom, loadSession } from './load-session'
import { useApi } from './use-api'
import { type UserSessionData, userSessionDataAtom } from './user-session-record'

/** One part of the session. The component is drawn again only when that part changes. */
export function useUserSession<Slice>(select: (session: UserSessionData) => Slice): Slice {
  return useAtomSlice(userSessionDataAtom, select)
}

interface UserStateOptions {
  /** A page that starts with a kept session has it loaded anew, once. */
  canAutoRefresh?: boolean
}

/** The whole session and what changes it. Whoever reads little of it takes `useUserSession`. */
export function useUserState({ canAutoRefresh = false }: UserStateOptions = {}) {
  const api = useApi()
  const session = useAtomValue(userSessionDataAtom)
  const isLoading = useAtomValue(isSessionLoadingAtom)
  const { pbxId } = session

  /** Chooses a PBX. Fails when its session cannot be loaded. */
  const getUserSessionDependencies = useCallback(
    (pbx: { id: number }): Promise<void> => loadSession(api, pbx.id),
    [api],
  )
  useEffect(() => {
    if (canAutoRefresh && pbxId !== undefined && !hasLoadedSession()) void loadSession(api, pbxId)
  }, [canAutoRefresh, pbxId, api])

  return useMemo(
    () => ({
      ...session,
      isReady: session.pbx !== undefined,
      isLoading,
      getUserSessionDependencies,
      setCurrentUserExtension,
    }),
    [session, isLoading, getUserSessionDependencies],
  )
}

/** Lets the user act as this line on that PBX, or as none. */
function setCurrentUserExtension(pbxId: number | undefined, extension: Extension | undefined): void {
  if (pbxId === undefined) return
  getDefaultStore().set(userSessionDataAtom, session => {
    const { [pbxId]: _, ...others } = session.currentUserExtensions ?? {}
    return {
      ...session,
      currentUserExtensions: extension ? { ...others, [pbxId]: extension } : others,
      currentUserExtension: extension,
      currentUserExtensionId: extension?.id,
    }
  })
}
