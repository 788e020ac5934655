import { type RefCallback, useCallback } from 'react'

/** How long a button ignores the user after it has got another meaning. */
export const EARLY_CLICK_MS = 500

/**
 * Returns a ref for an element whose buttons ignore clicks, Enter and Space for a moment after they have appeared or
 * `value` has changed. The user meant what was in this place before. A key that is held down clicks only once, because
 * the focus may have moved to the next button.
 */
export function useEarlyClickGuard(value: unknown): RefCallback<HTMLElement> {
  // biome-ignore lint/correctness/useExhaustiveDependencies: React calls a ref again when it is another function
  return useCallback((element: HTMLElement) => ignoreEarlyClicks(element), [value])
}

function ignoreEarlyClicks(element: HTMLElement): () => void {
  const listeners = new AbortController()
  const { signal } = listeners
  let timer: ReturnType<typeof setTimeout> | undefined
  const accept = () => element.style.removeProperty('pointer-events')
  const ignore = () => {
    clearTimeout(timer)
    element.style.pointerEvents = 'none'
    timer = setTimeout(accept, EARLY_CLICK_MS)
  }
  // The keyboard and screen readers cause a click too.
  const stopEarlyClick = (event: Event) => element.style.pointerEvents === 'none' && event.stopPropagation()
  element.addEventListener('click', stopEarlyClick, { capture: true, signal })
  const stopRepeatedClick = (event: KeyboardEvent) =>
    event.repeat && event.key === 'Enter' && event.preventDefault()
  element.addEventListener('keydown', stopRepeatedClick, { signal })
  // The window may have appeared under the pointer.
  document.addEventListener('visibilitychange', ignore, { signal })
  ignore()
  return () => {
    listeners.abort()
    clearTimeout(timer)
    accept()
  }
}
