/*
 * Lists, adds and removes the phone numbers that a PBX blocks. The route types tie each path to
 * its query, body and response, and the request builders derive the functions from them.
 */
import type { ApiTransport, RequestOptions } from '../http/transport'
import { createRequestBuilders } from './route'

interface BlockedNumber {
  /**
   * Identifies the entry and fills `{id}` when unblocking; the phone number can't be used for
   * that.
   */
  id: number
  phone_number?: { number?: string | null } | null
}

export interface BlockedNumberRoutes {
  'GET /blocked-numbers/': {
    query: { pbx_id: number; limit: number }
    response: { results: BlockedNumber[] }
  }
  'POST /blocked-numbers/': {
    body: { pbx_id: number; phone_number: string }
    /** Unlike in the list, `phone_number` is the number itself. */
    response: { id: number; phone_number: string } | null
  }
  'DELETE /blocked-numbers/{id}/': unknown
}

export function createBlockedNumberApi(transport: ApiTransport) {
  const { list, remove, send } = createRequestBuilders<BlockedNumberRoutes>(transport)
  return {
    // Callers can't choose the limit: 9999 is sent each time.
    getBlockedNumbers: (pbxId: number, options?: RequestOptions) =>
      list('GET /blocked-numbers/')({ pbx_id: pbxId, limit: 9999 }, options),
    blockNumber: (pbxId: number, phoneNumber: string) =>
      send('POST /blocked-numbers/')({ pbx_id: pbxId, phone_number: phoneNumber }),
    unblockNumber: remove('DELETE /blocked-numbers/{id}/'),
  }
}
