import type { ServiceContext } from '../record-types'
import { defineRoutes } from '../route-table'
import { DENTAL_PBX_ID } from '../seed'

const AGENTS = [
  { id: 'agent-1', agentName: 'Ada', title: 'Books appointments' },
  { id: 'agent-2', agentName: 'Max', title: 'Has a number of his own', signalsAiPhoneNumber: '+12025550177' },
]

/** The AI agents that answer calls. */
export default function aiAgents(_context: ServiceContext) {
  return {
    routes: defineRoutes({
      'GET /app/v1/ai-configuration/agents': ({ person, address }) => {
        const isDentalPbx = address.searchParams.get('vantri-pbx-id') === String(DENTAL_PBX_ID)
        return { results: isDentalPbx && person.pbx_ids.includes(DENTAL_PBX_ID) ? AGENTS : [] }
      },
    }),
  }
}
