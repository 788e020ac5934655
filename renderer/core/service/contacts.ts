import type { ContactSourceKind } from '../formats/contact-sources'
import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ListQuery, Page } from './paging'
import { createOperations, type Id } from './route'

interface ContactSource {
  id: number
  name: string
  source: ContactSourceKind
}

export interface ContactRoutes {
  'GET /contact-sources/': {
    query: ListQuery & { pbx_id?: number | undefined }
    answer: Page<ContactSource>
  }
  'GET /contact-sources/{id}/': { answer: ContactSource }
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
