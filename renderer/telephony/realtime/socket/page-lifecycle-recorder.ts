// Records whether the page is hidden, frozen or open in several tabs. This doesn't affect the connection but may
// explain why it was lost.
import { getLocks, holdTabLock } from '@/core/page/tab-locks'

interface ClientHints {
  brands: { brand: string }[]
  getHighEntropyValues: (hints: string[]) => Promise<{ platformVersion?: string }>
}

declare global {
  interface Navigator {
    userAgentData?: ClientHints
    brave?: { isBrave?: unknown }
  }
  interface Document {
    wasDiscarded?: boolean
  }
}

const TAB_LOCK_PREFIX = 'vantri-webapp-tab:'

export class PageLifecycleRecorder {
  #hiddenTotalMs = 0
  #hiddenSinceMs = document.hidden ? Date.now() : undefined
  #frozenAtMs: number | undefined
  #platformVersion: string | undefined

  constructor() {
    // This lock lets other tabs count the open tabs. It also keeps browsers from freezing a tab in the background, which
    // would no longer ring.
    holdTabLock(TAB_LOCK_PREFIX + crypto.randomUUID())
    navigator.userAgentData
      ?.getHighEntropyValues(['platformVersion'])
      .then(({ platformVersion }) => {
        this.#platformVersion = platformVersion
      })
      .catch(() => {})
  }

  hiddenTotalMs(): number {
    const current = this.#hiddenSinceMs === undefined ? 0 : Date.now() - this.#hiddenSinceMs
    return this.#hiddenTotalMs + current
  }

  onVisibilityChange(): void {
    this.#hiddenTotalMs = this.hiddenTotalMs()
    this.#hiddenSinceMs = document.hidden ? Date.now() : undefined
  }

  onFreeze(): void {
    this.#frozenAtMs = Date.now()
  }

  /** Returns how long the page was frozen, if that is known. */
  onResume(): number | undefined {
    const frozenMs = this.#frozenAtMs === undefined ? undefined : Date.now() - this.#frozenAtMs
    this.#frozenAtMs = undefined
    return frozenMs
  }

  getPlatformHints() {
    const brands = navigator.userAgentData?.brands
      .map(({ brand }) => brand)
      .filter(brand => !/not.a.brand/i.test(brand))
      .join('|')
    return {
      ...(brands && { brands }),
      brave: typeof navigator.brave?.isBrave === 'function',
      standalone: matchMedia('(display-mode: standalone)').matches,
      ...(this.#platformVersion && { platformVersion: this.#platformVersion }),
    }
  }
}

/** Returns the number of tabs in which the app is open in this browser. */
export async function countTabLocks(): Promise<number | undefined> {
  const locks = await getLocks()?.query()
  return locks?.held?.filter(lock => lock.name?.startsWith(TAB_LOCK_PREFIX)).length
}
