import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { reloadSession } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'

export type RefreshState = 'idle' | 'refreshing' | 'done' | 'failed'

const TIMEOUT_MS = 10_000
const MIN_DURATION_MS = 600
const RESULT_DURATION_MS = 1_500

/**
 * Returns a function that refetches the session of the current PBX and announces the result. Also returns the state of
 * this refetch.
 */
export function useReloadSession(): { state: RefreshState; refresh: () => void } {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const [state, setState] = useState<RefreshState>('idle')
  const resetTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isShown = useRef(true)
  useEffect(() => {
    isShown.current = true
    return () => {
      isShown.current = false
      clearTimeout(resetTimer.current)
    }
  }, [])

  const refresh = async () => {
    if (state === 'refreshing' || pbxId === undefined) return
    clearTimeout(resetTimer.current)
    setState('refreshing')
    announce(t('statusPanel.refreshing'))
    const [outcome] = await Promise.all([load(pbxId), wait(MIN_DURATION_MS)])
    if (!isShown.current) return
    setState(outcome)
    announce(t(outcome === 'done' ? 'statusPanel.refreshed' : 'common.genericError'))
    if (outcome === 'done') resetTimer.current = setTimeout(() => setState('idle'), RESULT_DURATION_MS)
  }
  return { state, refresh: () => void refresh() }
}

async function load(pbxId: number): Promise<'done' | 'failed'> {
  const loading = reloadSession(getApiFamilies(), pbxId).then(
    () => 'done' as const,
    () => 'failed' as const,
  )
  return Promise.race([loading, wait(TIMEOUT_MS).then(() => 'failed' as const)])
}

const wait = (milliseconds: number) => new Promise<void>(resolve => setTimeout(resolve, milliseconds))
