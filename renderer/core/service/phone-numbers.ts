import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ListQuery, Page } from './paging'
import { createOperations, type Id } from './route'

export interface PhoneNumber {
  id: number
  pbx_id: number
  name: string
  number: string
  number_for_display: string
}

interface PhoneNumberQuery extends ListQuery {
  pbx_id?: number | undefined
}

export interface PhoneNumberRoutes {
  'GET /phone-numbers/': { query: PhoneNumberQuery; answer: Page<PhoneNumber> }
  'GET /app/v1/phone-numbers/': { query: PhoneNumberQuery }
  'POST /app/v1/phone-numbers/': { body: object }
  'POST /app/v1/phone-numbers/bulk-update-status/': { body: object }
  'GET /app/v1/phone-numbers/{id}/': {
    query: { deleted: boolean; include_diagnostics: true | undefined }
    answer: PhoneNumber
  }
  'PATCH /app/v1/phone-numbers/{id}/': { body: object }
  'DELETE /app/v1/phone-numbers/{id}/': unknown
  'POST /app/v1/phone-numbers/{id}/restore/': unknown
  'PUT /app/v1/phone-numbers/{id}/noop-save/': unknown
  'GET /app/v1/phone-number-statuses/': unknown
  'GET /app/v1/providers/': unknown
  'GET /app/v1/extensions/select/': { query: { pbx_id: number; limit: number } }
  'GET /app/v1/pbxes/{pbxId}/virtual-fax-machines-select/': unknown
  'GET /app/v1/pbxes/{pbxId}/integrations-select/': unknown
}

export function createPhoneNumbers(transport: ApiTransport) {
  const { call, find, send } = createOperations<PhoneNumberRoutes>(transport)
  return {
    list: find('GET /app/v1/phone-numbers/'),
    listLegacy: find('GET /phone-numbers/'),
    /** Deleted numbers are found too. */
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
    updatePhoneNumber: send('PATCH /app/v1/phone-numbers/{id}/'),
    deletePhoneNumber: call('DELETE /app/v1/phone-numbers/{id}/'),
    restore: call('POST /app/v1/phone-numbers/{id}/restore/'),
    bulkUpdateStatus: send('POST /app/v1/phone-numbers/bulk-update-status/'),
    noopSave: call('PUT /app/v1/phone-numbers/{id}/noop-save/'),
    getStatuses: call('GET /app/v1/phone-number-statuses/'),
    getProviders: call('GET /app/v1/providers/'),
    getExtensions: (pbxId: number) => find('GET /app/v1/extensions/select/')({ pbx_id: pbxId, limit: 1000 }),
    getFaxMachines: call('GET /app/v1/pbxes/{pbxId}/virtual-fax-machines-select/'),
    getIntegrations: call('GET /app/v1/pbxes/{pbxId}/integrations-select/'),
  }
}
