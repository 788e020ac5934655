import type { Extension } from '@/core/service/extensions'
import type { Pbx } from '@/core/service/pbxes'
import type { AgentStatus } from './call-center-agent-api'

/** The built-in statuses of an agent. All others are ids of custom statuses. */
export const QueueStatus = {
  InQueue: 'IN_QUEUE',
  OutOfQueue: 'OUT_OF_QUEUE',
  DoNotDisturb: 'DO_NOT_DISTURB',
  Offline: 'OFFLINE',
} as const
export type QueueStatus = (typeof QueueStatus)[keyof typeof QueueStatus]

/** Identifies an agent. Each extension of a PBX is a separate agent. */
export interface Agent {
  pbx: Pick<Pbx, 'id' | 'uuid'>
  extension: Pick<Extension, 'id' | 'uuid'>
}

/** The current status of an agent, and since when the agent has it. */
export interface TimedAgentStatus {
  /** A `QueueStatus` or the id of a custom status; missing until a service has reported it. */
  current?: string
  custom?: AgentStatus | undefined
  /** When the current status began. */
  since?: Date | undefined
}
