import { hashKey, type QueryKey } from '@tanstack/react-query'
import { useState } from 'react'

export interface GrowingQuery {
  hasNextPage: boolean
  isFetchingNextPage: boolean
  isFetchNextPageError: boolean
  fetchNextPage: () => Promise<unknown>
}

/** For a list that grows while somebody scrolls: `{...growWith(query)}`. */
export function growWith(query: GrowingQuery) {
  const { hasNextPage, isFetchingNextPage, isFetchNextPageError, fetchNextPage } = query
  return {
    // A refetch under way gives way: nobody would ask again for what it has kept back.
    onEndReached: () => {
      if (hasNextPage && !isFetchingNextPage) void fetchNextPage()
    },
    showLoaderFooter: isFetchingNextPage,
    onAskAgain: isFetchNextPageError ? () => void fetchNextPage() : undefined,
  }
}

/**
 * Like `growWith`, for a query that polls: a successful poll of the newest entries resets the error of a later page,
 * but the user still has to request that page.
 */
export function usePolledGrowth(query: GrowingQuery, queryKey: QueryKey) {
  const { hasNextPage, isFetchingNextPage, isFetchNextPageError, fetchNextPage } = query
  const list = hashKey(queryKey)
  const [failedList, setFailedList] = useState<string>()
  const hasFailed = isFetchNextPageError || failedList === list
  const next = hasFailed && !isFetchingNextPage ? list : undefined
  if (next !== failedList) setFailedList(next)
  return growWith({ hasNextPage, isFetchingNextPage, isFetchNextPageError: hasFailed, fetchNextPage })
}
