// The user's agent status: whether they receive calls from the queues of this PBX. It is polled while a component uses
// it. A status that the user selects is shown immediately, and until both services have accepted it, their responses
// are ignored.
import { atom, getDefaultStore } from 'jotai'
import { queryClient } from '@/core/cache/query-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { customStatusesQuery } from './agents-queries'
import { type Agent, type AgentState, QueueStatus } from './queue-status'
import { fetchAgentStatus } from './read-agent-status'

const POLL_INTERVAL_MS = 30_000
const UNKNOWN: AgentState = {}

const store = getDefaultStore()

/** A user has one agent for each PBX and extension. */
const ownUuidAtom = atom(get => {
  const { currentUserExtension, pbx } = get(userSessionDataAtom)
  return pbx && currentUserExtension?.uuid
})

interface ExtensionAgentState {
  /** The uuid of the extension. */
  uuid: string | undefined
  state: AgentState
}

const displayedStateAtom = atom<ExtensionAgentState>({ uuid: undefined, state: UNKNOWN })

/** The last status that the services have reported or accepted. */
let latestState = store.get(displayedStateAtom)
let lastChange: { uuid: string } | undefined
let pendingRequest = new AbortController()

displayedStateAtom.onMount = () => {
  void refresh()
  const timer = setInterval(refresh, POLL_INTERVAL_MS)
  const unsubscribe = store.sub(ownUuidAtom, refresh)
  return () => {
    pendingRequest.abort()
    clearInterval(timer)
    unsubscribe()
  }
}

export const ownAgentStatusAtom = atom(get => {
  const { uuid, state } = get(displayedStateAtom)
  // The status belongs to one PBX and doesn't apply to another.
  return uuid === get(ownUuidAtom) ? state : UNKNOWN
})

export function isUserInQueue(): boolean {
  return store.get(ownAgentStatusAtom).current === QueueStatus.InQueue
}

/** Called for each change of an agent. Shows it if the agent is the user. */
export async function updateOwnAgentStatus(
  { pbx, extension: { uuid } }: Agent,
  status: string,
  done: Promise<boolean>,
): Promise<void> {
  if (uuid !== store.get(ownUuidAtom)) return
  pendingRequest.abort()
  const change = { uuid }
  lastChange = change
  const selectedState = { uuid, state: createSelectedState(pbx, status) }
  store.set(displayedStateAtom, selectedState)
  const isDone = await done.catch(() => false)
  if (lastChange !== change) return
  lastChange = undefined
  if (uuid !== store.get(ownUuidAtom)) return
  if (isDone) {
    latestState = selectedState
    return
  }
  store.set(displayedStateAtom, latestState)
  await refresh()
}

function createSelectedState(pbx: Agent['pbx'], status: string): AgentState {
  // The user has selected the status from a list, so the list is in the cache.
  const statuses = queryClient.getQueryData(customStatusesQuery(pbx).queryKey)
  const custom = statuses?.find(({ id }) => id === status)
  const hasTimer = custom || status === QueueStatus.InQueue
  return { current: status, custom, since: hasTimer ? new Date() : undefined }
}

async function refresh(): Promise<void> {
  const { currentUserExtension: extension, pbx } = store.get(userSessionDataAtom)
  pendingRequest.abort()
  if (!extension?.uuid || !pbx?.uuid || lastChange?.uuid === extension.uuid) return
  pendingRequest = new AbortController()
  const { signal } = pendingRequest
  const previousState = latestState.uuid === extension.uuid ? latestState.state : UNKNOWN
  const state = await fetchAgentStatus({ pbx, extension }, previousState, signal)
  if (!state || signal.aborted) return
  latestState = { uuid: extension.uuid, state }
  store.set(displayedStateAtom, latestState)
}
