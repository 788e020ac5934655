import { useAtomValue } from 'jotai'
import { formatSecondsClock } from '@/core/formats/durations'
import { useElapsedSeconds } from '@/core/page/elapsed-time'
import { agentStatusAtom } from './agent-status'

/** How the user stands with the call queues of this PBX. */
export function useCallQueue() {
  const { current, custom } = useAtomValue(agentStatusAtom)
  return { currentAgentStatus: current, currentCustomStatus: custom }
}

/** How long the user has been in the queue or in a custom status: `05:07`. Drawn anew every second. */
export function useTimeInStatus(): string | undefined {
  const { since } = useAtomValue(agentStatusAtom)
  const seconds = useElapsedSeconds(since)
  return since && formatSecondsClock(seconds)
}
