import { queryOptions } from '@tanstack/react-query'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getExtensionsKeyPrefix } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import type { Page } from '@/core/service/pagination'
import { getApiFamilies } from '@/core/session/use-api'
import { appI18n } from '@/core/texts/app-i18n'

const MAX_EXTENSIONS = 1000
const STALE_TIME_MS = 5 * 60_000

/** Creates the query for extensions of all types. Of a very large PBX, it returns only the first ones. */
export function firstExtensionsPageQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getExtensionsKeyPrefix(pbxId), 'names'],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, limit: MAX_EXTENSIONS }
      return unwrapResponse(await getApiFamilies().extensions.getExtensions(query, { signal }))
    },
    staleTime: STALE_TIME_MS,
    retry: false,
  })
}

/** Returns functions that format an extension's number with its name. */
export function createExtensionLabelFormatters(extensions: Page<Extension> | undefined) {
  const names = new Map(extensions?.results.map(({ number, name }) => [String(number), name]))
  const isComplete = extensions !== undefined && extensions.results.length >= extensions.count
  const retiredLabel = appI18n.t('extensionComparison.retired')
  const getLabel = (number: string) => {
    const name = names.get(number)
    return name ? `${name} (${number})` : number
  }
  return {
    getLabel,
    /** Also marks extensions that were deleted after their calls. Only a complete list can show that. */
    getReportLabel: (number: string) =>
      isComplete && !names.has(number) ? `${number} (${retiredLabel})` : getLabel(number),
  }
}
