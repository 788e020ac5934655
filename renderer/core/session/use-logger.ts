import { useEffect, useMemo } from 'react'
import { Logger } from '@/core/logging/logger'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { userSessionDataAtom } from './user-session-record'

/** A logger whose lines also go to the log of the signed-in user, as soon as that user and the PBX are known. */
export function useLogger(tag: string): { logger: Logger } {
  const pbxId = useAtomSlice(userSessionDataAtom, session => session.pbxId)
  const userId = useAtomSlice(userSessionDataAtom, session => session.sessionUser?.id)
  const held = useMemo(() => {
    const isKnown = pbxId !== undefined && userId !== undefined
    return { logger: new Logger(tag, isKnown ? { pbxId, userId: Number(userId) } : undefined) }
  }, [tag, pbxId, userId])
  useEffect(() => () => void held.logger.flush(), [held])
  return held
}
