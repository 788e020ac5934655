import { useAtomValue } from 'jotai'
import { agentStatusAtom } from './agent-status'

/** How the user stands with the call queues of this PBX. */
export function useCallQueue() {
  const { current, custom, startTime } = useAtomValue(agentStatusAtom)
  return { currentAgentStatus: current, currentCustomStatus: custom, startTime }
}
