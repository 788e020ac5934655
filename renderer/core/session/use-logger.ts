import { getDefaultStore } from 'jotai'
import { useEffect, useMemo } from 'react'
import { type CloudWatchLogMetadata, Logger } from '@/core/logging/logger'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { type UserSessionData, userSessionDataAtom } from './user-session-record'

/** Returns a logger that also writes to the cloud log of the signed-in user, once the user and the PBX are known. */
export function useLogger(tag: string): { logger: Logger } {
  const pbxId = useAtomSlice(userSessionDataAtom, session => session.pbxId)
  const userId = useAtomSlice(userSessionDataAtom, session => session.sessionUser?.id)
  const userLogger = useMemo(
    () => ({ logger: new Logger(tag, getLogOwner(pbxId, userId)) }),
    [tag, pbxId, userId],
  )
  useEffect(() => () => void userLogger.logger.flush(), [userLogger])
  return userLogger
}

/** Creates a logger for code outside of components. Each message goes to the log of the user who is signed in then. */
export function createUserLogger(tag: string): Logger {
  return new Logger(tag, () => {
    const { pbxId, sessionUser } = getDefaultStore().get(userSessionDataAtom)
    return getLogOwner(pbxId, sessionUser?.id)
  })
}

function getLogOwner(
  pbxId: UserSessionData['pbxId'],
  userId: string | number | undefined,
): CloudWatchLogMetadata | undefined {
  return pbxId === undefined || userId === undefined ? undefined : { pbxId, userId: Number(userId) }
}
