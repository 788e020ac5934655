import { useCallback, useEffect, useEffectEvent, useRef } from 'react'

/**
 * A function that calls back once, `delayMs` after the last of a burst of calls, with the arguments of that
 * one. What still waits when the component goes away is dropped.
 */
export function useDebouncedCallback<Args extends unknown[]>(
  callback: (...args: Args) => void,
  delayMs: number,
): (...args: Args) => void {
  const latest = useRef(callback)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => {
    latest.current = callback
  })
  useEffect(() => () => clearTimeout(timer.current), [])
  return useCallback(
    (...args) => {
      clearTimeout(timer.current)
      timer.current = setTimeout(() => latest.current(...args), delayMs)
    },
    [delayMs],
  )
}

/**
 * Calls `callback` once, `delayMs` after the last change of `values`; the first time, after the component has
 * come. `isReady` is true once it was called, false while it waits, and undefined after `cancel`.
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
