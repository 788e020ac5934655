/*
 * Reads contacts and the sources they come from; nothing here creates or changes them. A contact
 * points to its source by id, so showing the source's name takes a second lookup among the contact
 * sources.
 */
import type { ContactSourceKind } from '../formats/contact-sources'
import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders, type Id } from './route'

/** An origin of contacts: the PBX itself, or the practice software of the office. */
export interface ContactSource {
  id: number
  name: string
  source: ContactSourceKind
}

interface ContactPhoneNumber {
  id: number
  label?: string | null
  number?: string | null
}

export interface Contact {
  id: number
  /** Contacts from practice software may have only one of the two names. */
  given_name?: string | null
  family_name?: string | null
  gender?: string | null
  date_of_birth?: string | null
  phone_numbers?: ContactPhoneNumber[] | null
  primary_phone_number?: ContactPhoneNumber | null
  /**
   * Matches `ContactSource.id`, and is what `contact_source_ids` in the list query refers to.
   */
  contact_source_id: number
}

interface ContactQuery extends ListQueryParams {
  pbx_id: number
  contact_source_ids?: number[] | undefined
}

export interface ContactRoutes {
  'GET /contact-sources/': {
    /**
     * Optional here, whereas the contact requests require a `pbx_id`.
     */
    query: ListQueryParams & { pbx_id?: number | undefined }
    response: Page<ContactSource>
  }
  'GET /contact-sources/{id}/': { response: ContactSource }
  'GET /contacts/': { query: ContactQuery; response: Page<Contact> }
  'GET /contacts/{id}/': { query: { pbx_id: number }; response: Contact }
}

export function createContactApi(transport: ApiTransport) {
  const { call, find, list } = createRequestBuilders<ContactRoutes>(transport)
  return {
    getContactSources: list('GET /contact-sources/'),
    getContactSource: call('GET /contact-sources/{id}/'),
    getContacts: list('GET /contacts/'),
    // Wrapped so that callers pass the PBX as a plain argument: `getContact(5, 7)` requests
    // `/contacts/5/` with `pbx_id` 7 in the query.
    getContact: (id: Id, pbxId: number, options?: RequestOptions) =>
      find('GET /contacts/{id}/')(id, { pbx_id: pbxId }, options),
  }
}
