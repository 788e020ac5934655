// Determines what to show instead of an empty list.
import { useTranslation } from 'react-i18next'

interface ListQueryState {
  data: readonly unknown[] | undefined
  isError: boolean
  errorUpdateCount: number
}

/**
 * Returns why a list is empty: it is loading, it could not be loaded, or there are no entries. Returns `undefined` for
 * a list with entries. After a failed refetch, an older empty response doesn't count.
 */
export function getEmptyListReason({ data, isError, errorUpdateCount }: ListQueryState) {
  if (data && data.length > 0) return undefined
  // While a query without data is refetched, its error is cleared, although nothing has loaded yet.
  if (isError || (!data && errorUpdateCount > 0)) return 'failed'
  return data ? 'none' : 'loading'
}

export function useListStatusText(
  query: ListQueryState,
  texts: { loading: string; none: string },
): string | undefined {
  const { t } = useTranslation()
  const reason = getEmptyListReason(query)
  return reason && { ...texts, failed: t('common.genericError') }[reason]
}
