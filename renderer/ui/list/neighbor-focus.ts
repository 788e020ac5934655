const FOCUSABLE =
  'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, [tabindex]:not([tabindex="-1"])'

/**
 * Keeps the focus when the focused element is removed from `container`, for example with its row, card or option. The
 * focus moves to the next control, else to the previous one, else to the element that `getFallback` returns. Returns
 * the function that unsubscribes, so a component can pass this function as a `ref`.
 */
export function moveFocusOnRemoval(
  container: Element,
  getFallback?: () => HTMLElement | null | undefined,
): () => void {
  let focused: Element | undefined
  const handleFocus = ({ target }: Event) => {
    focused = target instanceof Element ? target : undefined
  }
  // Some browsers report a removed element as blurred while it is still in the document.
  const handleBlur = () =>
    queueMicrotask(() => {
      if (focused?.isConnected && document.activeElement !== focused) focused = undefined
    })
  const observer = new MutationObserver(mutations => {
    if (!focused || focused.isConnected) return
    const removed = focused
    focused = undefined
    if (document.activeElement !== document.body) return
    const neighbors = listNeighbors(removed, container, mutations)
    if (!neighbors.some(focusFirstControl)) getFallback?.()?.focus()
  })
  container.addEventListener('focusin', handleFocus)
  container.addEventListener('focusout', handleBlur)
  observer.observe(container, { childList: true, subtree: true })
  return () => {
    container.removeEventListener('focusin', handleFocus)
    container.removeEventListener('focusout', handleBlur)
    observer.disconnect()
  }
}

/**
 * Lists the siblings of a removed element, then those of each parent up to `container`. Some may have been removed too.
 */
function listNeighbors(removed: Element, container: Element, mutations: readonly MutationRecord[]): Node[] {
  /** Returns the record of a removal. It contains the former siblings, which the removed node no longer has. */
  const getRemovalRecord = (node: Node) =>
    node.isConnected ? undefined : mutations.findLast(({ removedNodes }) => [...removedNodes].includes(node))
  const neighbors: Node[] = []
  const addSiblings = (node: Node, direction: 'nextSibling' | 'previousSibling') => {
    let sibling = (getRemovalRecord(node) ?? node)[direction]
    while (sibling) {
      neighbors.push(sibling)
      sibling = (getRemovalRecord(sibling) ?? sibling)[direction]
    }
  }
  for (
    let node: Node | null = removed;
    node && node !== container;
    node = getRemovalRecord(node)?.target ?? node.parentNode
  ) {
    addSiblings(node, 'nextSibling')
    addSiblings(node, 'previousSibling')
  }
  return neighbors
}

/**
 * Focuses the element, or else the first one inside it that can take the focus: a control, or a list item with a
 * `tabIndex`. Returns whether one did.
 */
function focusFirstControl(node: Node): boolean {
  if (!(node instanceof HTMLElement) || !node.isConnected) return false
  const selector = `li, ${FOCUSABLE}`
  const controls = [node, ...node.querySelectorAll<HTMLElement>(selector)]
  return controls.some(control => {
    if (control.matches(selector)) control.focus({ preventScroll: true })
    return document.activeElement === control
  })
}

/**
 * Returns the control that gets the focus when the row at `index` is removed from the list inside `root`. It is in the
 * row below, else in the row above. Must be called before the row is removed.
 */
export function findNeighbourFocusTarget(root: ParentNode | null, index: number): HTMLElement | undefined {
  return index < 0
    ? undefined
    : (findFirstControlInRow(root, index + 1) ?? findFirstControlInRow(root, index - 1))
}

export function findFirstControlInRow(root: ParentNode | null, index: number): HTMLElement | undefined {
  const selector = `[data-scrolling-list] [data-index="${index}"] :is(${FOCUSABLE})`
  return root?.querySelector<HTMLElement>(selector) ?? undefined
}

/** Returns the link or button that opens the selected row of the current page's list. */
export function findSelectedRowControl(): HTMLElement | null {
  return document.querySelector('[data-scrolling-list] [aria-current=true]')
}

/** Returns the control that gets the focus when the row around `control` is removed. Must be called before that. */
export function findFocusAfterRowRemoval(control: Element | null): HTMLElement | undefined {
  const list = control?.closest('[data-scrolling-list]') ?? null
  return findNeighbourFocusTarget(
    list,
    Number(control?.closest<HTMLElement>('[data-index]')?.dataset.index ?? -1),
  )
}

/** Returns what gets the focus when the selected row is removed: a control in a row beside it, else the heading. */
export function findFocusAfterSelectedRowRemoval(): HTMLElement | null {
  return findFocusAfterRowRemoval(findSelectedRowControl()) ?? document.querySelector<HTMLElement>('main h1')
}
