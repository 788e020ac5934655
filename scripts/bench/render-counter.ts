// Counts the components that a page renders during an action.
import type { Page } from '@playwright/test'

/**
 * Returns how many components the page renders during the action and in the half second after it, how many of these
 * were in existing rows of a list, in how many rows, and how many components are mounted. The page must have started
 * with `installRenderCounter`.
 */
export async function countRenderedComponents(page: Page, action: () => Promise<unknown>) {
  await page.evaluate(() => {
    Object.assign(Reflect.get(window, '__REACT_DEVTOOLS_GLOBAL_HOOK__'), {
      rendered: 0,
      renderedInRows: 0,
      rows: new Set(),
    })
  })
  await action()
  await page.waitForTimeout(500)
  return page.evaluate(() => {
    const counter = Reflect.get(window, '__REACT_DEVTOOLS_GLOBAL_HOOK__')
    return {
      rendered: Number(counter.rendered),
      renderedInRows: Number(counter.renderedInRows),
      renderedRows: Number(counter.rows.size),
      mounted: Number(counter.countMounted(counter.root)),
    }
  })
}

/** The data of an element that React passes to its developer tools. */
interface Fiber {
  tag: number
  flags: number
  child: Fiber | null
  sibling: Fiber | null
  alternate: Fiber | null
  /** The DOM node, if the element has one. */
  stateNode: unknown
  /** The props, or the text of a text node. */
  memoizedProps: unknown
}

/** Replaces the hook of React's developer tools. Runs in the page, so it cannot use anything outside of itself. */
export function installRenderCounter(): void {
  const counter = {
    rendered: 0,
    renderedInRows: 0,
    rows: new Set<unknown>(),
    root: undefined as Fiber | undefined,

    supportsFiber: true,
    inject() {
      return 1
    },
    checkDCE() {},
    onCommitFiberUnmount() {},
    onPostCommitFiberRoot() {},
    onCommitFiberRoot(_renderer: number, { current }: { current: Fiber }) {
      this.root = current
      this.countRendered(current, current.alternate, undefined)
    },

    countRendered(fiber: Fiber, before: Fiber | null, row: unknown) {
      const hasRun = !before || fiber.flags % 2 === 1
      if (hasRun && this.isComponent(fiber)) {
        this.rendered++
        if (before && row) {
          this.renderedInRows++
          this.rows.add(row)
        }
      }
      // React reused the same children, so nothing below was rendered.
      if (before?.child === fiber.child) return
      const { memoizedProps: props } = fiber
      const isRow = typeof props === 'object' && props !== null && 'data-index' in props
      for (let child = fiber.child; child; child = child.sibling) {
        this.countRendered(child, child.alternate, isRow ? (fiber.stateNode ?? fiber) : row)
      }
    },
    countMounted(fiber: Fiber): number {
      let count = Number(this.isComponent(fiber))
      for (let child = fiber.child; child; child = child.sibling) count += this.countMounted(child)
      return count
    },
    /** Returns whether the element is a function or class component, or a wrapped one. */
    isComponent(fiber: Fiber) {
      return [0, 1, 11, 14, 15].includes(fiber.tag)
    },
  }
  Object.assign(window, { __REACT_DEVTOOLS_GLOBAL_HOOK__: counter })
}
