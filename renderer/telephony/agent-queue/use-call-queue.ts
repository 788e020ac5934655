import { useAtomValue } from 'jotai'
import { useEffect, useState } from 'react'
import { formatSecondsClock } from '@/core/formats/durations'
import { agentStatusAtom } from './agent-status'

/** How the user stands with the call queues of this PBX. */
export function useCallQueue() {
  const { current, custom } = useAtomValue(agentStatusAtom)
  return { currentAgentStatus: current, currentCustomStatus: custom }
}

/** How long the user has been in the queue or in a custom status: `05:07`. Drawn anew every second. */
export function useTimeInStatus(): string | undefined {
  const { custom, inQueueSince } = useAtomValue(agentStatusAtom)
  const startedAt = (custom?.startTime ?? inQueueSince)?.getTime()
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (startedAt === undefined) return
    const timer = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(timer)
  }, [startedAt])
  return startedAt === undefined
    ? undefined
    : formatSecondsClock((Math.max(now, startedAt) - startedAt) / 1000)
}
