// Who takes calls from the queues, as the service's two halves know it: the queues themselves, and the gateway
// that also keeps each agent's own status.
import type { GatewayUserAgent } from '@/core/service/user-agents'
import { Refusal } from './route-table'
import type { Seed, SeedExtension } from './seed'

type AgentState = Pick<GatewayUserAgent, 'agent_status' | 'logged_in' | 'updated_at'>

export class Agents {
  private readonly inQueue = new Set<SeedExtension>()
  private readonly states = new Map<SeedExtension, AgentState>()

  constructor(
    private readonly data: Seed,
    private readonly now: () => number,
  ) {}

  /** As the queues see it. */
  getStatus(extension: SeedExtension): { status: string } {
    this.checkMembership(extension)
    return { status: this.inQueue.has(extension) ? 'Available' : 'Logged Out' }
  }

  logIn(extension: SeedExtension): void {
    this.checkMembership(extension)
    this.inQueue.add(extension)
  }

  logOut(extension: SeedExtension): void {
    this.checkMembership(extension)
    this.inQueue.delete(extension)
  }

  /** As the gateway sees it. */
  getUserAgent(extension: SeedExtension): GatewayUserAgent {
    this.checkMembership(extension)
    const user = this.data.people.find(({ id }) => id === extension.user_id)
    if (!user) throw new Refusal(404, { message: 'Nobody works at this extension.' })
    const created_at = new Date(0).toISOString()
    return {
      id: extension.id,
      user_id: user.id,
      user_uuid: user.uuid,
      user_first_name: user.first_name,
      user_last_name: user.last_name,
      extension_uuid: extension.uuid,
      created_at,
      ...(this.states.get(extension) ?? { agent_status: null, logged_in: false, updated_at: created_at }),
    }
  }

  changeUserAgent(extension: SeedExtension, statusId: unknown, isLoggedIn: unknown): GatewayUserAgent {
    const status = this.data.agentStatuses.find(entry => entry.id === statusId)
    if (statusId !== null && !status) throw new Refusal(400, { message: 'There is no such status.' })
    this.states.set(extension, {
      agent_status: status ?? null,
      logged_in: isLoggedIn === true,
      updated_at: new Date(this.now()).toISOString(),
    })
    return this.getUserAgent(extension)
  }

  private checkMembership({ pbx_id }: SeedExtension): void {
    const hasQueue = this.data.extensions.some(
      entry => entry.pbx_id === pbx_id && entry.type === 'ExtensionCallQueue',
    )
    if (!hasQueue) throw new Refusal(404, { message: 'This extension is in no call queue.' })
  }
}
