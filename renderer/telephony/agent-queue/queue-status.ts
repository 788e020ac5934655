import type { Extension } from '@/core/service/extensions'
import type { Pbx } from '@/core/service/pbxes'
import type { AgentStatus } from './user-agent-gateway'

/** Any other status of an agent is the id of a custom one. */
export const QueueStatus = {
  InQueue: 'IN_QUEUE',
  OutOfQueue: 'OUT_OF_QUEUE',
  DoNotDisturb: 'DO_NOT_DISTURB',
  Offline: 'OFFLINE',
} as const
export type QueueStatus = (typeof QueueStatus)[keyof typeof QueueStatus]

/** Each line of a PBX is an agent of its own. */
export interface Agent {
  pbx: Pick<Pbx, 'id' | 'uuid'>
  extension: Pick<Extension, 'id' | 'uuid'>
}

export interface AgentState {
  /** A `QueueStatus`, or the id of the custom status; nothing while neither service has told it. */
  current?: string
  custom?: AgentStatus | undefined
  /** When the agent began to take calls from the queues, or to do something else. */
  since?: Date | undefined
}
