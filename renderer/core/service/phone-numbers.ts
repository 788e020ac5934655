import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders, type Id } from './route'

export interface PhoneNumber {
  id: number
  pbx_id: number
  name: string
  number: string
  number_for_display: string
}

/** The address where help is sent after an emergency call from the number. */
export interface EmergencyAddress {
  address: string
  address_2: string
  city: string
  state: string
  postal_code: string
}

interface PhoneNumberFields {
  pbx: { name: string; active: boolean; server_group: { name: string; host: string } | null }
  /** `standard`, `caller_id`, `sms_only` or `temporary`. Older numbers may have other types. */
  type: string
  /** The status at the carrier. */
  status: { id: number; display: string }
  country_code: string
  toll_free: boolean
  voice_provider: string
  voice_provider_id: number
  /** The id of the number at the carrier. */
  voice_provider_remote_id: string
  sms_provider: string
  sms_provider_id: number
  sms_provider_remote_id: string
  /** The caller name of calls from this number. */
  caller_identification: string
  /** The extension that incoming calls are sent to. */
  extension: { uuid: string; number: string }
  /** The destination of incoming calls as text, even if it isn't an extension. */
  call_endpoint: string
  /** The virtual fax machine that sends the faxes of this number. Defaults to that of the PBX. */
  fax_extension: { id: number; name: string }
  /** Prepended to the caller's name, to show which number the caller dialed. */
  prepend_string: string
  /** The id of the local presence group that the number belongs to, or 0. */
  local_presence: number
  /** When texts were enabled. `PhoneNumberRecord` has null here while they are disabled. */
  sms_activated_at: string
  /** `relay`: texts are forwarded to an integration. `group_name`: the message group of the number. */
  sms_information: { relay: boolean; group_name: string | null }
  integration_id: number
  campaign_id: string
  is_campaign_registered: boolean
  e911_information: EmergencyAddress
  e911_registered_at: string
  hepic_url: string
  warnings: { title: string; detail: string }[]
  telnyx_sms_diagnostics: string[]
  created_at: string
  updated_at: string
  /** Set if the number is deleted. It can be restored. */
  deleted_at: string
}

/** A phone number with all fields, for administrators. The service may omit empty fields. */
export interface PhoneNumberRecord
  extends PhoneNumber,
    Partial<{ [Field in keyof PhoneNumberFields]: PhoneNumberFields[Field] | null }> {}

/** An option of a select field: a status, a carrier, a fax machine or an integration. */
export interface PhoneNumberFormOption {
  id: number
  name?: string | null
  display?: string | null
  key?: string | null
}

export interface ExtensionFieldOption extends PhoneNumberFormOption {
  uuid?: string | null
  number?: string | null
  type?: string | null
  active?: boolean | null
}

/** The options of a select field, which the service sends as an array or as a page. */
type OptionList<Option> = Option[] | Page<Option>

interface EmergencyAddressChanges {
  e911_address?: string
  e911_address_2?: string
  e911_city?: string
  e911_state?: string
  e911_postal_code?: string
}

export interface PhoneNumberChanges extends EmergencyAddressChanges {
  name?: string
  type?: string
  status?: number
  voice_provider?: number
  sms_provider?: number
  caller_identification?: string
  fax_extension?: number | null
  extension_uuid?: string | null
  prepend_string?: string
  local_presence?: number
  sms_enabled?: boolean
  sms_relay?: boolean
  integration?: number | null
  campaign_id?: string
}

export interface NewPhoneNumber extends Omit<PhoneNumberChanges, 'extension_uuid'> {
  pbx: number
  number: string
}

export interface PhoneNumberBulkStatusResult {
  success_count: number
  errors: { id: number; number: string; current_status: string; error: string }[]
}

interface PhoneNumberQuery extends ListQueryParams {
  pbx_id?: number | undefined
}

export interface PhoneNumberFilter {
  /** A phone number in national digits, such as `2025550101`, or a part of it. */
  number?: string | undefined
  /** The id of a status. */
  status?: number | undefined
  type?: string | undefined
  voice_provider?: number | undefined
  sms_provider?: number | undefined
  toll_free?: boolean | undefined
  /** Includes deleted numbers. */
  deleted?: true | undefined
}

export interface PhoneNumberRoutes {
  'GET /phone-numbers/': { query: PhoneNumberQuery; response: Page<PhoneNumber> }
  'GET /app/v1/phone-numbers/': {
    query: PhoneNumberQuery & PhoneNumberFilter
    response: Page<PhoneNumberRecord>
  }
  'POST /app/v1/phone-numbers/': { body: NewPhoneNumber; response: PhoneNumberRecord }
  'POST /app/v1/phone-numbers/bulk-update-status/': {
    body: { phone_number_ids: number[]; status_id: number }
    response: PhoneNumberBulkStatusResult
  }
  'GET /app/v1/phone-numbers/{id}/': {
    query: { deleted: boolean; include_diagnostics: true | undefined }
    response: PhoneNumberRecord
  }
  'PATCH /app/v1/phone-numbers/{id}/': { body: PhoneNumberChanges; response: PhoneNumberRecord }
  'DELETE /app/v1/phone-numbers/{id}/': unknown
  'POST /app/v1/phone-numbers/{id}/restore/': { response: PhoneNumberRecord }
  'PUT /app/v1/phone-numbers/{id}/noop-save/': unknown
  'GET /app/v1/phone-number-statuses/': { response: OptionList<PhoneNumberFormOption> }
  'GET /app/v1/providers/': { response: OptionList<PhoneNumberFormOption> }
  'GET /app/v1/extensions/select/': {
    query: { pbx_id: number; limit: number }
    response: OptionList<ExtensionFieldOption>
  }
  'GET /app/v1/pbxes/{pbxId}/virtual-fax-machines-select/': { response: OptionList<PhoneNumberFormOption> }
  'GET /app/v1/pbxes/{pbxId}/integrations-select/': { response: OptionList<PhoneNumberFormOption> }
}

export function createPhoneNumberApi(transport: ApiTransport) {
  const { call, find, list, remove, repeat, save, send } = createRequestBuilders<PhoneNumberRoutes>(transport)
  return {
    list: list('GET /app/v1/phone-numbers/'),
    listLegacy: list('GET /phone-numbers/', { complete: entry => (entry.number ? entry : undefined) }),
    /** Also finds deleted numbers. */
    getPhoneNumber: (
      id: Id,
      { includeDiagnostics = false }: { includeDiagnostics?: boolean } = {},
      options?: RequestOptions,
    ) =>
      find('GET /app/v1/phone-numbers/{id}/')(
        id,
        { deleted: true, include_diagnostics: includeDiagnostics || undefined },
        options,
      ),
    createPhoneNumber: send('POST /app/v1/phone-numbers/'),
    updatePhoneNumber: save('PATCH /app/v1/phone-numbers/{id}/'),
    deletePhoneNumber: remove('DELETE /app/v1/phone-numbers/{id}/'),
    restore: call('POST /app/v1/phone-numbers/{id}/restore/'),
    bulkUpdateStatus: repeat('POST /app/v1/phone-numbers/bulk-update-status/'),
    noopSave: call('PUT /app/v1/phone-numbers/{id}/noop-save/'),
    getStatuses: list('GET /app/v1/phone-number-statuses/'),
    getProviders: list('GET /app/v1/providers/'),
    getExtensions: (pbxId: number, options?: RequestOptions) =>
      list('GET /app/v1/extensions/select/')({ pbx_id: pbxId, limit: 1000 }, options),
    getFaxMachines: list('GET /app/v1/pbxes/{pbxId}/virtual-fax-machines-select/'),
    getIntegrations: list('GET /app/v1/pbxes/{pbxId}/integrations-select/'),
  }
}
