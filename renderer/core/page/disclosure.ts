import { useEffect, useMemo, useRef, useState } from 'react'

interface ChangeOptions {
  /** Milliseconds until the state changes. */
  delay?: number
  /** Milliseconds to wait before the delay starts. If set, this change also cancels the latest pending one. */
  debounceTimeout?: number
  /** Called after the state has changed. */
  callback?: () => void
}

type Timer = ReturnType<typeof setTimeout>

/** Returns the state of something that can open and close, optionally with a delay. */
export function useDisclosure({ initialState = false }: { initialState?: boolean } = {}) {
  const [isOpen, setIsOpen] = useState(initialState)
  const timers = useRef({ pending: new Set<Timer>(), latest: undefined as Timer | undefined })
  useEffect(() => {
    const { pending } = timers.current
    return () => {
      for (const timer of pending) clearTimeout(timer)
    }
  }, [])

  const changes = useMemo(() => {
    const runAfter = (milliseconds: number | undefined, next: () => void) => {
      if (!milliseconds) return next()
      const { pending } = timers.current
      const timer = setTimeout(() => {
        pending.delete(timer)
        next()
      }, milliseconds)
      pending.add(timer)
      timers.current.latest = timer
    }
    const change = (next: (isOpen: boolean) => boolean, options: ChangeOptions = {}) => {
      const { delay, debounceTimeout, callback } = options
      if (debounceTimeout !== undefined) clearTimeout(timers.current.latest)
      runAfter(debounceTimeout, () =>
        runAfter(delay, () => {
          setIsOpen(next)
          callback?.()
        }),
      )
    }
    return {
      open: (options?: ChangeOptions) => change(() => true, options),
      close: (options?: ChangeOptions) => change(() => false, options),
      toggle: (options?: ChangeOptions) => change(current => !current, options),
      reset: (options?: ChangeOptions) => change(() => initialState, options),
      set: (isNowOpen: boolean, options?: ChangeOptions) => change(() => isNowOpen, options),
    }
  }, [initialState])
  return { isOpen, isClosed: !isOpen, isReset: isOpen === initialState, ...changes }
}
