// The screen that stands open all day: what it costs while nothing happens, and what one change draws anew.
import type { Page } from '@playwright/test'
import { openSignedIn, takeLine } from '../../e2e/fixtures'
import type { Figure, Stage } from './stage'

const SETTLING_MS = 3_000
const IDLE_SECONDS = 20

export async function measureMainScreen({ browser, service }: Stage): Promise<Figure[]> {
  const context = await browser.newContext()
  try {
    await context.addInitScript(noteDrawnComponents)
    const page = await openSignedIn(context, service, 'anna')
    await takeLine(page)
    await page.getByRole('button', { name: 'Voicemail, 4 new' }).waitFor()
    await page.waitForTimeout(SETTLING_MS)
    const share = await measureIdleShare(page)
    const hidden = await changeSetting(page, 'fax', { includeCoverPage: true })
    const shown = await changeSetting(page, 'webPhone', { doNotDisturbTimestamp: null })
    return [
      {
        what: 'idle main screen',
        value: `${(share * 100).toFixed(2)} % of a core`,
        limit: '1 %',
        isWithin: share < 0.01,
      },
      {
        what: 'a changed setting that the screen does not show',
        value: `draws ${hidden.drawn} of ${hidden.mounted} components`,
        limit: 'none',
        isWithin: hidden.drawn === 0,
      },
      {
        what: 'do not disturb, shown by one control',
        value: `draws ${shown.drawn} of ${shown.mounted} components`,
        limit: 'a tenth',
        isWithin: shown.drawn > 0 && shown.drawn <= shown.mounted / 10,
      },
    ]
  } finally {
    await context.close()
  }
}

/** The part of a core that the page's main thread takes while nobody touches it. */
async function measureIdleShare(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable')
  const readBusySeconds = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN
  }
  // What the start has left is cleared away at some time or other.
  await session.send('HeapProfiler.collectGarbage')
  const before = await readBusySeconds()
  await page.waitForTimeout(IDLE_SECONDS * 1_000)
  return ((await readBusySeconds()) - before) / IDLE_SECONDS
}

/** As another tab does it. Tells how many components that draws here, and how many there are. */
function changeSetting(page: Page, group: string, fields: object) {
  return page.evaluate(
    async ([name, change]) => {
      const key = 'app-settings'
      const settings = JSON.parse(localStorage.getItem(key) ?? '{}')
      const notes = Reflect.get(window, '__REACT_DEVTOOLS_GLOBAL_HOOK__')
      notes.drawn = 0
      localStorage.setItem(key, JSON.stringify({ ...settings, [name]: { ...settings[name], ...change } }))
      window.dispatchEvent(new StorageEvent('storage', { key }))
      await new Promise(resolve => setTimeout(resolve, 500))
      return { drawn: Number(notes.drawn), mounted: Number(notes.countMounted(notes.root)) }
    },
    [group, fields] as const,
  )
}

/** What React shows its developer tools of each element. */
interface Fiber {
  tag: number
  flags: number
  child: Fiber | null
  sibling: Fiber | null
  alternate: Fiber | null
}

/** Takes the place of those tools. Runs in the page, so it brings along all that it needs. */
function noteDrawnComponents(): void {
  const notes = {
    drawn: 0,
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
      this.noteDrawn(current, current.alternate)
    },

    noteDrawn(fiber: Fiber, before: Fiber | null) {
      const hasRun = !before || fiber.flags % 2 === 1
      if (hasRun && this.isComponent(fiber)) this.drawn++
      // The same children as before: nothing below has changed.
      if (before?.child === fiber.child) return
      for (let child = fiber.child; child; child = child.sibling) this.noteDrawn(child, child.alternate)
    },
    countMounted(fiber: Fiber): number {
      let count = Number(this.isComponent(fiber))
      for (let child = fiber.child; child; child = child.sibling) count += this.countMounted(child)
      return count
    },
    /** A function, a class, or one that is wrapped. */
    isComponent(fiber: Fiber) {
      return [0, 1, 11, 14, 15].includes(fiber.tag)
    },
  }
  Object.assign(window, { __REACT_DEVTOOLS_GLOBAL_HOOK__: notes })
}
