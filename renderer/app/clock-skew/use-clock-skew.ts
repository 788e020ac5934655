import { useEffect, useState } from 'react'
import { runWhenIdle } from '@/core/platform/idle'
import { type ClockSkew, watchClockSkew } from './clock-skew-watch'

/** Checks the local clock while the component is mounted, for the first time when the page is idle. */
export function useClockSkew(): ClockSkew {
  const [result, setResult] = useState<ClockSkew>({ isClockSkewed: false, skewMs: null })
  useEffect(() => {
    let isMounted = true
    let stop = () => {}
    runWhenIdle(() => {
      if (isMounted) stop = watchClockSkew(setResult)
    })
    return () => {
      isMounted = false
      stop()
    }
  }, [])
  return result
}
