// The agents of the queues. Two services have different views of them: the queues, and the gateway that also stores the
// custom statuses.
import type { CallCenterAgentRecord } from '../../renderer/core/service/call-center-agents'
import { getGatewayListPage } from '../gateway-list-page'
import type { ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import { CLINICS_PBX_ID, LINE_WITHOUT_QUEUE_ID, type SeedExtension, type SeedUser, toUuid } from '../seed'
import agentStatusChanges from './agent-status-changes'
import agentStatuses from './agent-statuses'
import extensions from './extensions'

export default function agents(context: ServiceContext) {
  const statuses = context.get(agentStatuses)
  const events = context.get(agentStatusChanges)
  const states = new Agents(context, statuses.collection)
  const { collection } = context.get(extensions)

  const getStatus = ({ person, parameter }: ExtensionRequest) =>
    states.getStatus(collection.find(person, parameter('id')))
  const logIn = ({ person, parameter }: ExtensionRequest) =>
    states.logIn(collection.find(person, parameter('id')))
  const logOut = ({ person, parameter }: ExtensionRequest) =>
    states.logOut(collection.find(person, parameter('id')))

  return {
    states,

    /** Returns the agents of the queues, ordered by extension. */
    listQueueAgents: (pbxId: number) => states.listLines(pbxId).map(line => states.getQueueAgent(line)),

    routes: defineRoutes({
      'GET /app/v1/extensions/{id}/call-queues/agent/': getStatus,
      'GET /extensions/{id}/call-queues/agent/': getStatus,
      'PUT /app/v1/extensions/{id}/call-queues/log-in/': logIn,
      'PUT /extensions/{id}/call-queues/log-in/': logIn,
      'PUT /app/v1/extensions/{id}/call-queues/log-out/': logOut,
      'PUT /extensions/{id}/call-queues/log-out/': logOut,
      'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents': ({ person, parameter, address }) => {
        const pbxId = statuses.findPbxId(person, parameter('pbx_uuid'))
        const { items, ...page } = getGatewayListPage(states.listLines(pbxId), address)
        return { ...page, items: items.map(line => states.getUserAgent(line)) }
      },
      'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}': ({
        person,
        parameter,
      }) => states.getUserAgent(collection.find(person, parameter('extension_uuid'))),
      'PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}': ({
        person,
        parameter,
        read,
      }) => {
        const extension = collection.find(person, parameter('extension_uuid'))
        const agent = states.changeUserAgent(extension, read('agent_status_id'), read('logged_in'))
        events.add({
          pbxId: extension.pbx_id,
          user: { id: agent.user_id, uuid: agent.user_uuid },
          status: agent.agent_status?.name,
          isLoggedIn: agent.logged_in,
          initiator: person,
        })
        return agent
      },
    }),
  }
}

interface ExtensionRequest {
  person: SeedUser
  parameter: (name: 'id') => string
}

type AgentState = Pick<CallCenterAgentRecord, 'agent_status' | 'logged_in' | 'updated_at'>

/** The state of an agent in the queues. `changedAt` is the time of the last login or logout. */
interface QueueAgentState {
  line: SeedExtension
  isLoggedIn: boolean
  changedAt: number
}

const MINUTE_MS = 60_000

class Agents {
  private readonly queueStates = new Map<SeedExtension, Omit<QueueAgentState, 'line'>>()
  private readonly states = new Map<SeedExtension, AgentState>()
  private readonly startedAt: number
  private pbxesWithQueues: Set<number> | undefined

  constructor(
    private readonly context: Pick<ServiceContext, 'seed' | 'now'>,
    private readonly statuses: ReturnType<typeof agentStatuses>['collection'],
  ) {
    this.startedAt = context.now()
  }

  /** Returns the extensions in a queue that have a user. On the clinics' PBX, returns all. */
  listLines(pbxId: number): SeedExtension[] {
    const lines = this.context.seed.extensions.filter(
      ({ pbx_id, type, user_id }) =>
        pbx_id === pbxId && type === 'ExtensionLine' && (user_id !== null || pbxId === CLINICS_PBX_ID),
    )
    return lines.filter(line => this.isMember(line))
  }

  getQueueAgent(line: SeedExtension): QueueAgentState {
    const initialState = { isLoggedIn: isInQueueAtStart(line), changedAt: this.getInitialChangeTime(line) }
    return { line, ...(this.queueStates.get(line) ?? initialState) }
  }

  /** Returns the status that the queues report. */
  getStatus(extension: SeedExtension): { status: string } {
    this.checkMembership(extension)
    return { status: this.getQueueAgent(extension).isLoggedIn ? 'Available' : 'Logged Out' }
  }

  logIn(extension: SeedExtension): void {
    this.checkMembership(extension)
    this.queueStates.set(extension, { isLoggedIn: true, changedAt: this.context.now() })
  }

  logOut(extension: SeedExtension): void {
    this.checkMembership(extension)
    this.queueStates.set(extension, { isLoggedIn: false, changedAt: this.context.now() })
  }

  /** Returns the agent in the format of the gateway. */
  getUserAgent(extension: SeedExtension): CallCenterAgentRecord {
    this.checkMembership(extension)
    const user = this.findUser(extension)
    const created_at = new Date(0).toISOString()
    const atStart: AgentState = {
      agent_status: null,
      logged_in: isInQueueAtStart(extension),
      updated_at: new Date(this.getInitialChangeTime(extension)).toISOString(),
    }
    return {
      id: extension.id,
      user_id: user.id,
      user_uuid: user.uuid,
      user_first_name: user.first_name,
      user_last_name: user.last_name,
      extension_uuid: extension.uuid,
      created_at,
      ...(this.states.get(extension) ?? atStart),
    }
  }

  changeUserAgent(extension: SeedExtension, statusId: unknown, isLoggedIn: unknown): CallCenterAgentRecord {
    const status = this.statuses.all.find(entry => entry.id === statusId)
    if (statusId !== null && !status) throw new HttpError(400, { message: 'There is no such status.' })
    this.states.set(extension, {
      agent_status: status ?? null,
      logged_in: isLoggedIn === true,
      updated_at: new Date(this.context.now()).toISOString(),
    })
    return this.getUserAgent(extension)
  }

  private findUser(line: SeedExtension): Pick<SeedUser, 'id' | 'uuid' | 'first_name' | 'last_name'> {
    const user = this.context.seed.users.find(({ id }) => id === line.user_id)
    if (user) return user
    if (line.pbx_id !== CLINICS_PBX_ID) throw new HttpError(404, { message: 'This extension has no user.' })
    const [first_name = '', last_name = ''] = line.name.split(' ')
    return { id: line.id, uuid: toUuid('a', line.id), first_name, last_name }
  }

  /** Returns the time of the first status, which differs between agents. */
  private getInitialChangeTime({ id }: SeedExtension): number {
    return this.startedAt - (id % 200) * MINUTE_MS
  }

  private checkMembership(extension: SeedExtension): void {
    if (!this.isMember(extension)) {
      throw new HttpError(404, { message: 'This extension is in no call queue.' })
    }
  }

  private isMember({ id, pbx_id }: SeedExtension): boolean {
    this.pbxesWithQueues ??= new Set(
      this.context.seed.extensions
        .filter(({ type }) => type === 'ExtensionCallQueue')
        .map(extension => extension.pbx_id),
    )
    return id !== LINE_WITHOUT_QUEUE_ID && this.pbxesWithQueues.has(pbx_id)
  }
}

/** Returns whether an agent is logged in at the start: most agents of the clinics are, and no others. */
function isInQueueAtStart({ id, pbx_id }: SeedExtension): boolean {
  return pbx_id === CLINICS_PBX_ID && id % 4 !== 0
}
