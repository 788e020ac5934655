/** The number of a page, or an ellipsis that leads to a page further away. */
type PageListEntry = number | { type: 'ellipsis'; targetPage: number }

/** Returns the pages for which a list shows buttons: the first, the last, and some near the current one. */
export function buildPageList(currentPage: number, totalPages: number): PageListEntry[] {
  const createEllipsis = (targetPage: number) => ({ type: 'ellipsis' as const, targetPage })
  if (totalPages <= 4) return Array.from({ length: totalPages }, (_, index) => index + 1)
  if (currentPage <= 3) return [1, 2, 3, createEllipsis(Math.min(totalPages - 1, 8)), totalPages]
  if (currentPage >= totalPages - 2) {
    return [1, createEllipsis(Math.max(2, totalPages - 7)), totalPages - 2, totalPages - 1, totalPages]
  }
  return [1, createEllipsis(Math.max(2, currentPage - 5)), currentPage, currentPage + 1, totalPages]
}
