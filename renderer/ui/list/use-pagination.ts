import { useState } from 'react'

export type ListPageSize = number | 'All'

/** The `limit` of a request for all records. */
const ALL_PAGE_LIMIT = 10_000

/** Stores the current page and page size of a list, and returns the `offset` and `limit` of their request. */
export function usePagination(totalCount: number, allLimit = ALL_PAGE_LIMIT) {
  const [pageSize, setPageSize] = useState<ListPageSize>(25)
  const [currentPage, setCurrentPage] = useState(1)
  const totalPages = countListPages(totalCount, pageSize)
  const lastPage = Math.max(1, totalPages)
  if (currentPage > lastPage) setCurrentPage(lastPage)
  return {
    pageSize,
    setPageSize: (size: ListPageSize) => {
      setPageSize(size)
      setCurrentPage(1)
    },
    currentPage,
    setCurrentPage,
    offset: pageSize === 'All' ? 0 : (currentPage - 1) * pageSize,
    limit: pageSize === 'All' ? allLimit : pageSize,
    totalPages,
  }
}

export function countListPages(totalCount: number, pageSize: ListPageSize): number {
  return pageSize === 'All' ? 1 : Math.ceil(totalCount / pageSize)
}
