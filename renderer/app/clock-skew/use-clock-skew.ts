import { useEffect, useState } from 'react'
import { type ClockSkew, watchClockSkew } from './clock-skew-watch'

export function useClockSkew(): ClockSkew {
  const [result, setResult] = useState<ClockSkew>({ isClockSkewed: false, skewMs: null })
  useEffect(() => watchClockSkew(setResult), [])
  return result
}
