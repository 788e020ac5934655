// Changes the status of an agent in two services: the queues and the gateway. The changes of one agent run one after
// another, and the last one wins.
import { isForbiddenOrNotFoundError, isNotFoundError } from '@/core/cache/failures'
import { queryRetryDelay } from '@/core/cache/query-client'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { noop } from '@/core/page/noop'
import { getApiFamilies } from '@/core/session/use-api'
import { showPendingStatusIfOwnAgent } from './agent-status'
import { getCallCenterAgentApi } from './call-center-agent-api'
import { GatewayErrorReporter } from './gateway-errors'
import { type Agent, QueueStatus } from './queue-status'

export interface AgentStatusChangeOptions {
  /** The number of times that a failed request to the queues is repeated. */
  retries?: number
  /** Sends the request to the gateway without waiting for the response of the queues. */
  inParallel?: boolean
  /** Names the request in the crash report if the gateway fails. */
  source?: 'update-user-agent-status' | 'queue-dashboard-update'
  signal?: AbortSignal
}

interface Change {
  done: Promise<boolean>
  /** Aborted by the next change of the same agent. */
  replaced: AbortController
}

/** The last change of each agent. Keys are the uuids of the agents' extensions. */
const lastChanges = new Map<string, Change>()

/**
 * Changes the status of any agent, who may be the user, to a `QueueStatus` or to a custom status, given by its id.
 * `OutOfQueue` is for an extension that the user leaves, which may not be in any queue. Resolves to false if a later
 * change has replaced this one. Rejects if this is the last change and it fails.
 */
export function changeAgentStatus(
  agent: Agent,
  status: string,
  options: AgentStatusChangeOptions = {},
): Promise<boolean> {
  const previous = lastChanges.get(agent.extension.uuid)
  previous?.replaced.abort()
  const replaced = new AbortController()
  const done = changeAfterEarlier(agent, status, options, previous, replaced.signal)
  lastChanges.set(agent.extension.uuid, { done, replaced })
  void showPendingStatusIfOwnAgent(agent, status, done)
  return done
}

async function changeAfterEarlier(
  agent: Agent,
  status: string,
  options: AgentStatusChangeOptions,
  previous: Change | undefined,
  replaced: AbortSignal,
): Promise<boolean> {
  await previous?.done.catch(noop)
  if (replaced.aborted) return false
  try {
    const queues = updateQueues(agent, status, options, replaced)
    if (!options.inParallel) await queues
    await Promise.all([queues, updateGateway(agent, status, options)])
  } catch (failure) {
    if (!replaced.aborted) throw failure
  }
  return !replaced.aborted
}

async function updateQueues(
  { extension }: Agent,
  status: string,
  { retries = 0, signal }: AgentStatusChangeOptions,
  replaced: AbortSignal,
): Promise<void> {
  const { putQueueLogin, putQueueLogout } = getApiFamilies().queues
  const sendRequest = status === QueueStatus.InQueue ? putQueueLogin : putQueueLogout
  for (let failures = 0; ; failures++) {
    const response = await sendRequest(extension.id, { signal })
    if (response.ok || (status === QueueStatus.OutOfQueue && isNotFoundError(response))) return
    if (failures >= retries || isForbiddenOrNotFoundError(response)) throw response
    await pause(queryRetryDelay(failures, response), replaced)
    if (replaced.aborted) throw response
  }
}

async function updateGateway(
  { pbx, extension }: Agent,
  status: string,
  { signal, source = 'update-user-agent-status' }: AgentStatusChangeOptions,
): Promise<void> {
  const body = {
    agent_status_id: isBuiltIn(status) ? null : status,
    logged_in: status === QueueStatus.InQueue,
  }
  const request = new GatewayErrorReporter(source, { mayBeUnknown: true }).watch(pbx.id, async () =>
    unwrapResponse(await getCallCenterAgentApi().patchUserAgent(pbx.uuid, extension.uuid, body, { signal })),
  )
  // The queues no longer send calls to this extension, so a failure of the gateway does no harm. Most users who leave
  // an extension have never been an agent.
  await (status === QueueStatus.OutOfQueue ? request.catch(noop) : request)
}

function isBuiltIn(status: string): boolean {
  return Object.values<string>(QueueStatus).includes(status)
}

function pause(milliseconds: number, signal: AbortSignal): Promise<void> {
  return new Promise(resolve => {
    if (signal.aborted) resolve()
    setTimeout(resolve, milliseconds)
    signal.addEventListener('abort', () => resolve(), { once: true })
  })
}
