import { useAtomValue } from 'jotai'
import { formatSecondsClock } from '@/core/formats/durations'
import { useElapsedSeconds } from '@/core/page/elapsed-time'
import { ownAgentStatusAtom } from './agent-status'

/** Returns the user's agent status on this PBX. */
export function useCallQueue() {
  const { current, custom } = useAtomValue(ownAgentStatusAtom)
  return { currentAgentStatus: current, currentCustomStatus: custom }
}

/** Returns how long the user has been in the queue or in a custom status, such as `05:07`. Updates every second. */
export function useTimeInAgentStatus(): string | undefined {
  const { since } = useAtomValue(ownAgentStatusAtom)
  const seconds = useElapsedSeconds(since)
  return since && formatSecondsClock(seconds)
}
