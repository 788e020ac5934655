// Moves an agent in and out of the queues, be it the agent, a supervisor or somebody who signs out that wants it. Two
// services have to agree on it. So the changes of one agent run one after another, and the last choice wins.
import { isFinal, isGone } from '@/core/cache/failures'
import { queryRetryDelay } from '@/core/cache/query-client'
import { takeAnswer } from '@/core/http/take-answer'
import { noop } from '@/core/page/noop'
import { getApiFamilies } from '@/core/session/use-api'
import { followChange } from './agent-status'
import { GatewayFailureWatch } from './gateway-failures'
import { type Agent, QueueStatus } from './queue-status'
import { getUserAgentGateway } from './user-agent-gateway'

export interface ChangeOptions {
  /** So many times more the queues are asked when they fail. */
  retries?: number
  /** Both services are told at the same time: there is none left to wait for the queues. */
  atOnce?: boolean
  /** Where the change was made, as failures of the gateway are reported. */
  source?: 'update-user-agent-status' | 'queue-dashboard-update'
  signal?: AbortSignal
}

interface Change {
  done: Promise<boolean>
  /** Aborted by the next choice. */
  replaced: AbortController
}

/** By the uuid of the agent's line. */
const lastChanges = new Map<string, Change>()

/**
 * `status` is a `QueueStatus` or the id of a custom status; `OutOfQueue` is for a line that is given up, which need not
 * be in any queue. Resolves to whether this is still the last choice; a failure that another choice has followed is
 * nobody's concern any more, any other is thrown.
 */
export function changeAgentStatus(
  agent: Agent,
  status: string,
  options: ChangeOptions = {},
): Promise<boolean> {
  const earlier = lastChanges.get(agent.extension.uuid)
  earlier?.replaced.abort()
  const replaced = new AbortController()
  const done = changeInTurn(agent, status, options, earlier, replaced.signal)
  lastChanges.set(agent.extension.uuid, { done, replaced })
  void followChange(agent, status, done)
  return done
}

async function changeInTurn(
  agent: Agent,
  status: string,
  options: ChangeOptions,
  earlier: Change | undefined,
  replaced: AbortSignal,
): Promise<boolean> {
  await earlier?.done.catch(noop)
  if (replaced.aborted) return false
  try {
    const queues = tellQueues(agent, status, options, replaced)
    if (!options.atOnce) await queues
    await Promise.all([queues, tellGateway(agent, status, options)])
  } catch (failure) {
    if (!replaced.aborted) throw failure
  }
  return !replaced.aborted
}

async function tellQueues(
  { extension }: Agent,
  status: string,
  { retries = 0, signal }: ChangeOptions,
  replaced: AbortSignal,
): Promise<void> {
  const { putQueueLogin, putQueueLogout } = getApiFamilies().queues
  const tell = status === QueueStatus.InQueue ? putQueueLogin : putQueueLogout
  for (let failures = 0; ; failures++) {
    const answer = await tell(extension.id, { signal })
    if (answer.ok || (status === QueueStatus.OutOfQueue && isGone(answer))) return
    if (failures >= retries || isFinal(answer)) throw answer
    await pause(queryRetryDelay(failures, answer), replaced)
    if (replaced.aborted) throw answer
  }
}

async function tellGateway(
  { pbx, extension }: Agent,
  status: string,
  { signal, source = 'update-user-agent-status' }: ChangeOptions,
): Promise<void> {
  const body = {
    agent_status_id: isBuiltIn(status) ? null : status,
    logged_in: status === QueueStatus.InQueue,
  }
  const telling = new GatewayFailureWatch(source, { mayBeUnknown: true }).watch(pbx.id, async () =>
    takeAnswer(await getUserAgentGateway().patchUserAgent(pbx.uuid, extension.uuid, body, { signal })),
  )
  // No queue leads a caller to a line that was given up, and most who give one up have never been an agent.
  await (status === QueueStatus.OutOfQueue ? telling.catch(noop) : telling)
}

function isBuiltIn(status: string): boolean {
  return Object.values<string>(QueueStatus).includes(status)
}

function pause(milliseconds: number, end: AbortSignal): Promise<void> {
  return new Promise(resolve => {
    if (end.aborted) resolve()
    setTimeout(resolve, milliseconds)
    end.addEventListener('abort', () => resolve(), { once: true })
  })
}
