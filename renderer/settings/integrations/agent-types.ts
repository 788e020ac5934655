// The practice software that agents connect to. Its names and field labels come from the vendors and are not
// translated.

interface AgentField {
  key: string
  label: string
  isSecret?: boolean
}

export interface IntegrationAgentDefinition {
  name: string
  fields: readonly AgentField[]
  /** Set for software in which the practice must authorize the agent. */
  authorization?: {
    /** Whether the vendor has approved only the gateway in the UK. */
    isOnlyInUk?: boolean
    help: string
  }
}

const CLIENT_ID = { key: 'client_id', label: 'Client ID' }
const CLIENT_SECRET = { key: 'client_secret', label: 'Client Secret', isSecret: true }

const AGENT_TYPES: Record<string, IntegrationAgentDefinition> = {
  cloud_9: { name: 'Cloud 9', fields: [CLIENT_ID, { key: 'locations', label: 'Locations' }] },
  curve_hero: {
    name: 'Curve Hero',
    fields: [
      { key: 'subdomain', label: 'Subdomain' },
      { key: 'clinic_id', label: 'Clinic' },
    ],
  },
  morvane_elvio: { name: 'Morvane Elvio', fields: [{ key: 'organization_id', label: 'Organization ID' }] },
  morvane_core: { name: 'Morvane Core', fields: [] },
  eyefinity: {
    name: 'Eyefinity',
    fields: [{ key: 'organization_id', label: 'Office ID' }],
    authorization: {
      help: 'If authorization fails, verify the Office ID and that the Eyefinity account can access that practice.',
    },
  },
  brisala: {
    name: 'Brisala',
    fields: [CLIENT_ID, CLIENT_SECRET],
    authorization: {
      isOnlyInUk: true,
      help: 'Authorization requires Brisala account credentials with appropriate permissions. If authorization fails, verify the account has the necessary permissions in Brisala.',
    },
  },
  tiblen: { name: 'Tiblen', fields: [CLIENT_ID, CLIENT_SECRET, { key: 'office_ids', label: 'Office IDs' }] },
  greyfinch: { name: 'Greyfinch', fields: [] },
  jane: {
    name: 'Jane',
    fields: [{ key: 'clinic_url', label: 'Clinic URL' }],
    authorization: {
      help: 'If authorization fails, verify the Clinic URL matches the URL used to log in to Jane. Authorization requires Jane credentials for the specified clinic.',
    },
  },
  kolla: {
    name: 'Kolla',
    fields: [
      { key: 'consumer_id', label: 'Consumer ID' },
      { key: 'connector_id', label: 'PMS Connector' },
      { key: 'provider_id', label: 'Provider' },
    ],
  },
  halvoro: { name: 'Halvoro', fields: [{ key: 'remote_id', label: 'Remote ID' }] },
  open_dental: { name: 'Open Dental', fields: [] },
  tracker: { name: 'Tracker', fields: [] },
}

export function findIntegrationAgentDefinition(partner: string): IntegrationAgentDefinition | undefined {
  return Object.hasOwn(AGENT_TYPES, partner) ? AGENT_TYPES[partner] : undefined
}
