// The keys with which partners ask the service in the name of a PBX. It has one set of them, or none.
import { queryOptions } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { takeAnswer } from '@/core/http/take-answer'
import type { IntegrationKeys } from '@/core/service/integrations'
import { getApiFamilies } from '@/core/session/use-api'

const NOT_FOUND = 404

export function apiKeysQuery(pbxId: number) {
  return queryOptions({
    queryKey: ['auth-keys', pbxId],
    queryFn: async ({ signal }): Promise<IntegrationKeys | null> => {
      const answer = await getApiFamilies().webhooks.getKeys(pbxId, { signal })
      return answer.status === NOT_FOUND ? null : takeAnswer(answer)
    },
  })
}

export async function changeApiKeys(
  pbxId: number,
  change: 'generate' | 'regenerate' | 'remove',
): Promise<void> {
  const { generateKeys, regenerateKeys, deleteKeys } = getApiFamilies().webhooks
  const { queryKey } = apiKeysQuery(pbxId)
  if (change === 'remove') takeAnswer(await deleteKeys(pbxId))
  const keys =
    change === 'remove'
      ? null
      : takeAnswer(await (change === 'generate' ? generateKeys : regenerateKeys)(pbxId))
  if (change !== 'remove' && !keys) throw new Error('The service has made keys and told none.')
  // What was asked before would bring the old ones back.
  await queryClient.cancelQueries({ queryKey })
  queryClient.setQueryData(queryKey, keys)
}
