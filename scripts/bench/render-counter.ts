// Counts the components that a page renders during an action.
import type { Page } from '@playwright/test'

/**
 * Also returns how many of them were in existing rows of a list, in how many rows, and how many components are mounted.
 * The page must have started with `installRenderCounter`.
 */
export async function countRenderedComponents(page: Page, act: () => Promise<unknown>) {
  await page.evaluate(() => {
    Object.assign(Reflect.get(window, '__REACT_DEVTOOLS_GLOBAL_HOOK__'), {
      drawn: 0,
      drawnInRows: 0,
      rows: new Set(),
    })
  })
  await act()
  await page.waitForTimeout(500)
  return page.evaluate(() => {
    const notes = Reflect.get(window, '__REACT_DEVTOOLS_GLOBAL_HOOK__')
    return {
      drawn: Number(notes.drawn),
      drawnInRows: Number(notes.drawnInRows),
      drawnRows: Number(notes.rows.size),
      mounted: Number(notes.countMounted(notes.root)),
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
  const notes = {
    drawn: 0,
    drawnInRows: 0,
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
      this.noteDrawn(current, current.alternate, undefined)
    },

    noteDrawn(fiber: Fiber, before: Fiber | null, row: unknown) {
      const hasRun = !before || fiber.flags % 2 === 1
      if (hasRun && this.isComponent(fiber)) {
        this.drawn++
        if (before && row) {
          this.drawnInRows++
          this.rows.add(row)
        }
      }
      // React reused the same children, so nothing below was rendered.
      if (before?.child === fiber.child) return
      const { memoizedProps: given } = fiber
      const isRow = typeof given === 'object' && given !== null && 'data-index' in given
      for (let child = fiber.child; child; child = child.sibling) {
        this.noteDrawn(child, child.alternate, isRow ? (fiber.stateNode ?? fiber) : row)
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
  Object.assign(window, { __REACT_DEVTOOLS_GLOBAL_HOOK__: notes })
}
