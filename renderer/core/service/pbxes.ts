import type { ApiTransport } from '../http/transport'
import type { ListQuery, Page } from './paging'
import { createOperations } from './route'

export interface PbxSummary {
  id: number
  name: string
}

export interface Pbx extends PbxSummary {
  uuid: string
  features: {
    messaging_enabled: boolean
    web_app_call_logs: boolean
    call_analytics: boolean
    agent_statuses: boolean
    show_texting: boolean
    is_selvane: boolean
  }
  partner: { key: string; deep_link_pattern: string | null } | null
  company_country: string
  industry_type: string
  billing_info: { plan_name: string }
}

export interface PbxRoutes {
  'GET /app/v1/pbxes/': { query: ListQuery; answer: Page<PbxSummary> }
  'GET /app/v1/pbxes/{id}/': { answer: Pbx }
  'GET /app/v2/pbxes/{id}/': unknown
  'GET /internal/v1/pbxes/': { query: ListQuery }
  'GET /internal/v1/pbxes/{id}/': unknown
  'GET /app/v1/pbxes-select/': unknown
  'GET /app/v1/company/{companyId}/pbxes/': { query: ListQuery }
  'GET /internal/v1/companies/': { query: ListQuery }
  'GET /internal/v1/companies/{id}/': unknown
  'GET /app/v1/time-zones/': unknown
}

export function createPbxes(transport: ApiTransport) {
  const { call, find } = createOperations<PbxRoutes>(transport)
  return {
    getUserPbxList: find('GET /app/v1/pbxes/'),
    getPbx: call('GET /app/v1/pbxes/{id}/'),
    getPbxV2: call('GET /app/v2/pbxes/{id}/'),
    getInternalPbxList: find('GET /internal/v1/pbxes/'),
    getInternalPbx: call('GET /internal/v1/pbxes/{id}/'),
    select: call('GET /app/v1/pbxes-select/'),
    listByCompany: find('GET /app/v1/company/{companyId}/pbxes/'),
    listCompanies: find('GET /internal/v1/companies/'),
    getCompany: call('GET /internal/v1/companies/{id}/'),
    getTimeZones: call('GET /app/v1/time-zones/'),
  }
}
