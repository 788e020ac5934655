import { getDefaultStore } from 'jotai'
import { useEffect, useMemo } from 'react'
import { type CloudWatchLogMetadata, Logger } from '@/core/logging/logger'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { type UserSessionData, userSessionDataAtom } from './user-session-record'

/** A logger whose lines also go to the log of the signed-in user, as soon as that user and the PBX are known. */
export function useLogger(tag: string): { logger: Logger } {
  const pbxId = useAtomSlice(userSessionDataAtom, session => session.pbxId)
  const userId = useAtomSlice(userSessionDataAtom, session => session.sessionUser?.id)
  const held = useMemo(() => ({ logger: new Logger(tag, findOwner(pbxId, userId)) }), [tag, pbxId, userId])
  useEffect(() => () => void held.logger.flush(), [held])
  return held
}

/** The same for what outlives components: each line goes to the log of whoever is signed in at that moment. */
export function createUserLogger(tag: string): Logger {
  return new Logger(tag, () => {
    const { pbxId, sessionUser } = getDefaultStore().get(userSessionDataAtom)
    return findOwner(pbxId, sessionUser?.id)
  })
}

function findOwner(
  pbxId: UserSessionData['pbxId'],
  userId: string | number | undefined,
): CloudWatchLogMetadata | undefined {
  return pbxId === undefined || userId === undefined ? undefined : { pbxId, userId: Number(userId) }
}
