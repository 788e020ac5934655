const FOCUSABLE = 'a[href], button:enabled, input:enabled, [tabindex]:not([tabindex="-1"])'

/**
 * Where the focus goes when a row leaves the list inside `root`: to the row below it, else to the one above.
 * Asked while the list still counts the row that goes.
 */
export function findNeighbourFocusTarget(root: ParentNode | null, index: number): HTMLElement | undefined {
  if (index < 0) return
  const findIn = (row: number) =>
    root?.querySelector<HTMLElement>(`[data-scrolling-list] [data-index="${row}"] :is(${FOCUSABLE})`)
  return findIn(index + 1) ?? findIn(index - 1) ?? undefined
}
