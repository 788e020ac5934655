// Settings of a PBX that only staff of the service can change: its servers, carriers and limits.
import type { ApiTransport } from '../http/transport'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders } from './route'

interface PbxSetupFields {
  name: string
  company_id: number | null
  /** Shown to recipients of texts. May differ from the name of the company, which may have several offices. */
  company_name: string
  server_group_id: number | null
  provider_gateway_id: number | null
  emergency_provider_gateway_id: number | null
  international_provider_gateway_id: number | null
  active: boolean
  maximum_allowed_channels: number
  maximum_lines_in: number
  /** The limit for each extension. */
  maximum_lines_out: number
  call_log_retention_period_in_months: number
  industry_type: string | null
  /** The practice software. */
  ehr_type: string | null
  preferred_codec: string | null
  international: boolean
}

export interface StaffPbxRecord extends PbxSetupFields {
  id: number
  features: { is_selvane: boolean }
}

export type StaffPbxRecordChanges = Partial<PbxSetupFields>

/** A gateway to a carrier. */
export interface ProviderGateway {
  id: number
  name: string | null
  gateway_name: string | null
  inbound_outbound: 'outbound' | '911' | 'international' | (string & {})
  primary_outbound: boolean
  primary_international: boolean
  /** Gateways with lower values are preferred. */
  priority?: number | null
}

export interface NamedEntry {
  id: number
  name: string
}

export interface StaffPbxSettingsRoutes {
  'GET /app/v2/pbxes/{id}/': { response: StaffPbxRecord }
  'PATCH /app/v2/pbxes/{id}/': { body: StaffPbxRecordChanges; response: StaffPbxRecord }
  'GET /app/v2/provider-gateways/': { query: ListQueryParams; response: Page<ProviderGateway> }
  'GET /app/v2/provider-gateways/{id}/': { response: ProviderGateway }
  'GET /app/v2/server-groups/': { query: ListQueryParams; response: Page<NamedEntry> }
  'GET /internal/v1/companies/': { query: ListQueryParams; response: Page<NamedEntry> }
}

export function createStaffPbxSettingsApi(transport: ApiTransport) {
  const { call, list, save } = createRequestBuilders<StaffPbxSettingsRoutes>(transport)
  return {
    getPbx: call('GET /app/v2/pbxes/{id}/'),
    updatePbx: save('PATCH /app/v2/pbxes/{id}/'),
    getProviderGateways: list('GET /app/v2/provider-gateways/'),
    getProviderGateway: call('GET /app/v2/provider-gateways/{id}/'),
    getServerGroups: list('GET /app/v2/server-groups/'),
    getCompanies: list('GET /internal/v1/companies/'),
  }
}
