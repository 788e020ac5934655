import { getDefaultStore } from 'jotai'
import type { Extension } from '@/core/service/extensions'
import { userSessionDataAtom } from './user-session-record'

/** Lets the user act as this line on that PBX, or as none. */
export function setCurrentUserExtension(pbxId: number | undefined, extension: Extension | undefined): void {
  if (pbxId === undefined) return
  getDefaultStore().set(userSessionDataAtom, session => {
    const { [pbxId]: _, ...others } = session.currentUserExtensions ?? {}
    return {
      ...session,
      currentUserExtensions: extension ? { ...others, [pbxId]: extension } : others,
      // Another tab may have switched to another PBX a moment ago.
      ...((session.pbxId ?? pbxId) === pbxId && {
        currentUserExtension: extension,
        currentUserExtensionId: extension?.id,
      }),
    }
  })
}
