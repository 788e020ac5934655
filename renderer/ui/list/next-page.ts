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
