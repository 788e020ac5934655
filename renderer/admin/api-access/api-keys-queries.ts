// The API keys that give partners access to a PBX. A PBX has one set of keys, or none.
import { queryOptions } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { createRecordOnce, UnknownOutcomeError } from '@/core/http/create-once'
import type { RequestOptions } from '@/core/http/transport'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { IntegrationAuthKeys } from '@/core/service/integrations'
import { getApiFamilies } from '@/core/session/use-api'

const NOT_FOUND = 404

/** Creates the query for the keys of a PBX. Its data is `null` if there are none. */
export function apiKeysQuery(pbxId: number) {
  return queryOptions({
    queryKey: ['auth-keys', pbxId],
    queryFn: ({ signal }) => fetchKeys(pbxId, { signal }),
  })
}

async function fetchKeys(pbxId: number, options?: RequestOptions): Promise<IntegrationAuthKeys | null> {
  const response = await getApiFamilies().webhooks.getKeys(pbxId, options)
  return response.status === NOT_FOUND ? null : unwrapResponse(response)
}

/** Generates new keys or deletes the current ones, and updates the cache. */
export async function generateOrRemoveApiKeys(
  pbxId: number,
  change: 'generate' | 'regenerate' | 'remove',
): Promise<void> {
  const { deleteKeys } = getApiFamilies().webhooks
  const { queryKey } = apiKeysQuery(pbxId)
  if (change === 'remove') unwrapResponse(await deleteKeys(pbxId))
  const keys =
    change === 'remove'
      ? null
      : await createKeys(pbxId, change).catch(failure => {
          // The service may have replaced the old keys although the response was lost.
          if (failure instanceof UnknownOutcomeError) void queryClient.resetQueries({ queryKey })
          throw failure
        })
  // A pending response would bring the old keys back into the cache.
  await queryClient.cancelQueries({ queryKey })
  queryClient.setQueryData(queryKey, keys)
}

/** Creates new keys, and fetches them if the response is lost: the old ones on the page are no longer valid then. */
function createKeys(pbxId: number, change: 'generate' | 'regenerate'): Promise<IntegrationAuthKeys> {
  const { generateKeys, regenerateKeys } = getApiFamilies().webhooks
  return createRecordOnce({
    // The random part makes each attempt generate new keys, instead of finding the keys of an earlier attempt.
    key: ['apiKeys', pbxId, crypto.randomUUID()],
    create: async () => {
      const keys = unwrapResponse(await (change === 'generate' ? generateKeys : regenerateKeys)(pbxId))
      if (!keys) throw new Error('The response lacks the new keys.')
      return keys
    },
    findEqual: async () => {
      const keys = await fetchKeys(pbxId)
      return keys ? [{ ...keys, id: [keys.key, keys.token, keys.pid].join('/') }] : []
    },
  })
}
