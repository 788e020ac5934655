// Whether the user takes calls from the queues of this PBX, or is at lunch. The services are asked while anybody wants
// to know. What the user chooses shows at once; until both services have heard of it, no answer counts.
import { atom, getDefaultStore } from 'jotai'
import { queryClient } from '@/core/cache/query-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { customStatusesQuery } from './agents-queries'
import { type Agent, type AgentState, QueueStatus } from './queue-status'
import { readAgentStatus } from './read-agent-status'

const POLL_MS = 30_000
const UNKNOWN: AgentState = {}

const store = getDefaultStore()

/** Another PBX or another line is another agent. */
const ownUuidAtom = atom(get => {
  const { currentUserExtension, pbx } = get(userSessionDataAtom)
  return pbx && currentUserExtension?.uuid
})

interface KnownState {
  /** Whose it is. */
  uuid: string | undefined
  state: AgentState
}

const shownAtom = atom<KnownState>({ uuid: undefined, state: UNKNOWN })

/** What the services have said last, or agreed to. */
let known = store.get(shownAtom)
let lastChange: { uuid: string } | undefined
let asking = new AbortController()

shownAtom.onMount = () => {
  void refresh()
  const timer = setInterval(refresh, POLL_MS)
  const unfollow = store.sub(ownUuidAtom, refresh)
  return () => {
    asking.abort()
    clearInterval(timer)
    unfollow()
  }
}

export const agentStatusAtom = atom(get => {
  const { uuid, state } = get(shownAtom)
  // Nobody is at lunch on one PBX because they were on another.
  return uuid === get(ownUuidAtom) ? state : UNKNOWN
})

export function isAgentInQueue(): boolean {
  return store.get(agentStatusAtom).current === QueueStatus.InQueue
}

/** For every change of an agent, whoever makes it: if it is the user, the screen follows. */
export async function followChange(
  { pbx, extension: { uuid } }: Agent,
  status: string,
  done: Promise<boolean>,
): Promise<void> {
  if (uuid !== store.get(ownUuidAtom)) return
  asking.abort()
  const change = { uuid }
  lastChange = change
  const chosen = { uuid, state: describeChoice(pbx, status) }
  store.set(shownAtom, chosen)
  const isDone = await done.catch(() => false)
  if (lastChange !== change) return
  lastChange = undefined
  if (uuid !== store.get(ownUuidAtom)) return
  if (isDone) {
    known = chosen
    return
  }
  store.set(shownAtom, known)
  await refresh()
}

function describeChoice(pbx: Agent['pbx'], status: string): AgentState {
  // Whoever has chosen it has seen the list.
  const statuses = queryClient.getQueryData(customStatusesQuery(pbx).queryKey)
  const custom = statuses?.find(({ id }) => id === status)
  const isCounted = custom || status === QueueStatus.InQueue
  return { current: status, custom, since: isCounted ? new Date() : undefined }
}

async function refresh(): Promise<void> {
  const { currentUserExtension: extension, pbx } = store.get(userSessionDataAtom)
  asking.abort()
  if (!extension?.uuid || !pbx?.uuid || lastChange?.uuid === extension.uuid) return
  asking = new AbortController()
  const { signal } = asking
  const before = known.uuid === extension.uuid ? known.state : UNKNOWN
  const state = await readAgentStatus({ pbx, extension }, before, signal)
  if (!state || signal.aborted) return
  known = { uuid: extension.uuid, state }
  store.set(shownAtom, known)
}
