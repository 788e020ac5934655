import { getDefaultStore } from 'jotai'
import type { Extension } from '@/core/service/extensions'
import { userSessionDataAtom } from './user-session-record'

/** Selects the line that the user makes calls with on a PBX, or none. */
export function setCurrentUserExtension(pbxId: number | undefined, extension: Extension | undefined): void {
  if (pbxId === undefined) return
  getDefaultStore().set(userSessionDataAtom, session => {
    const { [pbxId]: _, ...others } = session.currentUserExtensions ?? {}
    return {
      ...session,
      currentUserExtensions: extension ? { ...others, [pbxId]: extension } : others,
      // Another tab may have just switched to another PBX.
      ...((session.pbxId ?? pbxId) === pbxId && {
        currentUserExtension: extension,
        currentUserExtensionId: extension?.id,
      }),
    }
  })
}
