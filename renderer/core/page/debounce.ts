import { useCallback, useEffect, useEffectEvent, useRef } from 'react'

/**
 * Returns a debounced function: `callback` runs `delayMs` after the last call, with the arguments of that call. A
 * pending call is canceled when the component unmounts.
 */
export function useDebouncedCallback<Args extends unknown[]>(
  callback: (...args: Args) => void,
  delayMs: number,
): (...args: Args) => void {
  const latestCallback = useRef(callback)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => {
    latestCallback.current = callback
  })
  useEffect(() => () => clearTimeout(timer.current), [])
  return useCallback(
    (...args) => {
      clearTimeout(timer.current)
      timer.current = setTimeout(() => latestCallback.current(...args), delayMs)
    },
    [delayMs],
  )
}

/**
 * Calls `callback` once, `delayMs` after the component has mounted or `values` have last changed. `isReady` returns
 * true after the call, false while it is pending, and undefined after `cancel`.
 */
export function useDebounce(
  callback: () => void,
  delayMs = 0,
  values: readonly unknown[] = [],
): [isReady: () => boolean | undefined, cancel: () => void] {
  const state = useRef<boolean>(undefined)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const call = useEffectEvent(callback)
  const cancel = useCallback(() => {
    clearTimeout(timer.current)
    state.current = undefined
  }, [])
  useEffect(() => {
    state.current = false
    timer.current = setTimeout(() => {
      state.current = true
      call()
    }, delayMs)
    return cancel
  }, [delayMs, cancel, ...values])
  return [useCallback(() => state.current, []), cancel]
}
