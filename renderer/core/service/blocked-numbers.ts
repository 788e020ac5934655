import type { ApiTransport } from '../http/transport'
import { createOperations } from './route'

export interface BlockedNumberRoutes {
  'GET /blocked-numbers/': { query: { pbx_id: number; limit: number } }
  'POST /blocked-numbers/': { body: { pbx_id: number; phone_number: string } }
  'DELETE /blocked-numbers/{id}/': unknown
}

export function createBlockedNumbers(transport: ApiTransport) {
  const { call, find, send } = createOperations<BlockedNumberRoutes>(transport)
  return {
    getBlockedNumbers: (pbxId: number) => find('GET /blocked-numbers/')({ pbx_id: pbxId, limit: 9999 }),
    blockNumber: (pbxId: number, phoneNumber: string) =>
      send('POST /blocked-numbers/')({ pbx_id: pbxId, phone_number: phoneNumber }),
    unblockNumber: call('DELETE /blocked-numbers/{id}/'),
  }
}
