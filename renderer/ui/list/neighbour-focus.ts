const FOCUSABLE = 'a[href], button:enabled, input:enabled, [tabindex]:not([tabindex="-1"])'

/**
 * Where the focus goes when a row leaves the list inside `root`: to the row below it, else to the one above.
 * Asked while the list still counts the row that goes.
 */
export function findNeighbourFocusTarget(root: ParentNode | null, index: number): HTMLElement | undefined {
  return index < 0 ? undefined : (findRowFocusTarget(root, index + 1) ?? findRowFocusTarget(root, index - 1))
}

export function findRowFocusTarget(root: ParentNode | null, index: number): HTMLElement | undefined {
  const inRow = `[data-scrolling-list] [data-index="${index}"] :is(${FOCUSABLE})`
  return root?.querySelector<HTMLElement>(inRow) ?? undefined
}

/** What the chosen row of the list on the page was opened by. */
export function findChosenRow(): HTMLElement | null {
  return document.querySelector('[data-scrolling-list] [aria-current=true]')
}

/** The same as for a neighbour, for the row around this control. */
export function findFocusAfterRowOf(control: Element | null): HTMLElement | undefined {
  const list = control?.closest('[data-scrolling-list]') ?? null
  return findNeighbourFocusTarget(
    list,
    Number(control?.closest<HTMLElement>('[data-index]')?.dataset.index ?? -1),
  )
}

/** The same for the chosen row; the page's heading where it was the last. */
export function findFocusAfterChosenRow(): HTMLElement | null {
  return findFocusAfterRowOf(findChosenRow()) ?? document.querySelector<HTMLElement>('main h1')
}
