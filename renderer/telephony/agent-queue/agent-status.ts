// Whether the user is at work in the call queues of this PBX.
import { atom, getDefaultStore } from 'jotai'

export const QueueStatus = {
  InQueue: 'IN_QUEUE',
  OutOfQueue: 'OUT_OF_QUEUE',
  DoNotDisturb: 'DO_NOT_DISTURB',
  Offline: 'OFFLINE',
} as const
export type QueueStatus = (typeof QueueStatus)[keyof typeof QueueStatus]

/** One of those that the PBX's administrators have made, such as "Lunch". */
export interface CustomStatusSelection {
  id: string
  label: string
  availability: 'Online' | 'Away'
  startTime: Date
}

interface AgentStatus {
  /** A `QueueStatus`, or the id of the custom status. */
  current: string
  custom: CustomStatusSelection | undefined
  /** Since when the user is in the queue. */
  startTime: Date | undefined
}

export const agentStatusAtom = atom<AgentStatus>({
  current: QueueStatus.OutOfQueue,
  custom: undefined,
  startTime: undefined,
})

export function isAgentInQueue(): boolean {
  return getDefaultStore().get(agentStatusAtom).current === QueueStatus.InQueue
}
