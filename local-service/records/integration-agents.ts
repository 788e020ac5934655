import type { IntegrationAgent, IntegrationAgentConfig } from '@/core/service/integration-agents'
import { Collection } from '../collection'
import type { ServiceContext } from '../record-types'
import { defineRoutes } from '../route-table'
import { DENTAL_PBX_ID, toUuid } from '../seed'

interface StoredAgent extends Omit<IntegrationAgent, 'agentId'> {
  id: string
  pbx_id: number
}

const CLIENT = { client_id: 'practice-4711', client_secret: 'never-to-be-shown' }

const CONFIGS: Record<string, IntegrationAgentConfig> = {
  cloud_9: { client_id: 'practice-4711', locations: ['Main Street', 'Harbour'] },
  curve_hero: { subdomain: 'peeters', clinic_id: '12' },
  morvane_elvio: { organization_id: 'org_12345' },
  morvane_core: {},
  eyefinity: { organization_id: 'API9' },
  brisala: CLIENT,
  tiblen: { ...CLIENT, office_ids: ['21', '22'] },
  greyfinch: {},
  jane: { clinic_url: 'https://peeters.jane.example' },
  kolla: { consumer_id: 'peeters', connector_id: 'opendental' },
  halvoro: { remote_id: '815' },
  open_dental: {},
  tracker: {},
  /** A partner that the app doesn't know yet. */
  chart_room: { api_key: 'never-to-be-shown' },
}

export default function integrationAgents(_context: ServiceContext) {
  const collection = new Collection<StoredAgent>(() =>
    Object.entries(CONFIGS).map(([partner, config], index) => ({
      id: toUuid('9', index + 1),
      pbx_id: DENTAL_PBX_ID,
      partner,
      config,
      active: partner !== 'halvoro',
      createdAt: '2026-03-02T09:30:00Z',
      updatedAt: '2026-11-18T15:05:00Z',
    })),
  )
  return {
    collection,
    routes: defineRoutes({
      'GET /internal/v1/integration-agents/': ({ person, address }) => ({
        agents: collection
          .list(person, address)
          .results.map(({ id, pbx_id: _pbxId, ...agent }) => ({ agentId: id, ...agent })),
      }),
    }),
  }
}
