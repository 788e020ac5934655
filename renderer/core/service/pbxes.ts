/*
 * Builds the requests that read PBXes, companies and time zones, and the one that sets the
 * day/night switches of a PBX. The route table ties paths to their query, body and response types,
 * and the builders derive the argument lists from it. Routes without a typed list response go
 * through `find` or `call`, which return the body as it arrived, while `list` turns it into a
 * page.
 */
import type { ApiTransport } from '../http/transport'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders } from './route'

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

/** Day/night switches, which users can also toggle by dialing `*3` and `*30` to `*39`. "1" is day, "0" is night. */
export type DayNightSwitchField = 'day_night' | `day_night_${0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9}`
/**
 * A change has to name all eleven switches, `day_night` and `day_night_0` to `day_night_9`,
 * whereas a response may omit some.
 */
export type DayNightSwitches = { [Field in DayNightSwitchField]: '0' | '1' }

interface TimeZoneEntry {
  iana_time_zone: string
  label: string
}

export interface PbxRoutes {
  'GET /app/v1/pbxes/': { query: ListQueryParams; response: Page<PbxSummary> }
  'GET /app/v1/pbxes/{id}/': { response: Pbx & Partial<DayNightSwitches> }
  'PATCH /app/v1/pbxes/{id}/': { body: DayNightSwitches; response: Pbx & Partial<DayNightSwitches> }
  'GET /internal/v1/pbxes/': { query: ListQueryParams }
  'GET /internal/v1/pbxes/{id}/': unknown
  'GET /app/v1/pbxes-select/': unknown
  'GET /app/v1/company/{companyId}/pbxes/': { query: ListQueryParams }
  'GET /internal/v1/companies/{id}/': unknown
  'GET /app/v1/time-zones/': { response: TimeZoneEntry[] }
}

export function createPbxApi(transport: ApiTransport) {
  // `save` needs no source route here, because the table has a GET route with the path of the
  // PATCH. Without that entry, `turnDayNight` would no longer compile.
  const { call, find, list, save } = createRequestBuilders<PbxRoutes>(transport)
  return {
    getUserPbxList: list('GET /app/v1/pbxes/'),
    getPbx: call('GET /app/v1/pbxes/{id}/'),
    turnDayNight: save('PATCH /app/v1/pbxes/{id}/'),
    getInternalPbxList: find('GET /internal/v1/pbxes/'),
    getInternalPbx: call('GET /internal/v1/pbxes/{id}/'),
    select: call('GET /app/v1/pbxes-select/'),
    listByCompany: find('GET /app/v1/company/{companyId}/pbxes/'),
    getCompany: call('GET /internal/v1/companies/{id}/'),
    getTimeZones: list('GET /app/v1/time-zones/'),
  }
}
