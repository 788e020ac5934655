import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ListQuery } from './paging'
import { createOperations, type Id } from './route'

export interface ContactRoutes {
  'GET /contact-sources/': { query: ListQuery & { pbx_id?: number | undefined } }
  'GET /contact-sources/{id}/': unknown
  'GET /contacts/': { query: object }
  'GET /contacts/{id}/': { query: { pbx_id: number } }
}

export function createContacts(transport: ApiTransport) {
  const { call, find } = createOperations<ContactRoutes>(transport)
  return {
    getContactSources: find('GET /contact-sources/'),
    getContactSource: call('GET /contact-sources/{id}/'),
    getContacts: find('GET /contacts/'),
    getContact: (id: Id, pbxId: number, options?: RequestOptions) =>
      find('GET /contacts/{id}/')(id, { pbx_id: pbxId }, options),
  }
}
