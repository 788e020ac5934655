// Finds deleted extensions in nodes. The list of extensions lacks those of the system, so missing ones are requested.
import { useQuery } from '@tanstack/react-query'
import { isNotFoundError } from '@/core/cache/failures'
import { queryClient } from '@/core/cache/query-client'
import { allExtensionsQuery, extensionQuery } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import type { FlowData } from './flow/flow'
import { findReachableNodes } from './flow/invalid-settings'
import { getNodeExtensionIds } from './flow/node-settings'

/**
 * The list has numeric ids while nodes store strings, so 12 is compared as `'12'`.
 */
const isListed = (extensions: readonly Extension[], extensionId: string) =>
  extensions.some(({ id }) => String(id) === extensionId)

export function useIsExtensionDeleted(pbxId: number, extensionId: string | null): boolean {
  const { data: extensions } = useQuery(allExtensionsQuery(pbxId))
  // False while the list is loading, so that no extension is requested or reported as deleted too
  // early.
  const isUnlisted = extensions !== undefined && extensionId !== null && !isListed(extensions, extensionId)
  const { error } = useQuery({ ...extensionQuery(pbxId, Number(extensionId)), enabled: isUnlisted })
  // Other failures, such as a lost connection, don't count as a deletion.
  return isUnlisted && isNotFoundError(error)
}

/** Returns the ids of the deleted extensions to which callers may be sent. Failed requests are ignored. */
export async function fetchDeletedFlowExtensionIds(
  pbxId: number,
  flow: FlowData,
): Promise<ReadonlySet<string>> {
  // The set drops duplicates, so an extension used by several nodes is requested once.
  const ids = new Set(findReachableNodes(flow).flatMap(getNodeExtensionIds))
  if (ids.size === 0) return ids
  // Ignores cached data, which may predate a deletion, and gives up after the first failure.
  const fresh = { staleTime: 0, retry: false }
  try {
    const extensions = await queryClient.fetchQuery({ ...allExtensionsQuery(pbxId), ...fresh })
    const checks = [...ids]
      .filter(id => !isListed(extensions, id))
      .map(async id => {
        const request = queryClient.fetchQuery({ ...extensionQuery(pbxId, Number(id)), ...fresh })
        // Turns a rejection into a value, so that one failed request doesn't reject `Promise.all`
        // and discard the other results.
        const failure = await request.then(
          () => undefined,
          (error: unknown) => error,
        )
        return isNotFoundError(failure) ? [id] : []
      })
    return new Set((await Promise.all(checks)).flat())
  } catch {
    // Reached when the list itself can't be fetched; nothing is then reported as deleted.
    return new Set()
  }
}
