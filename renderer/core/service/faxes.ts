import type { FaxDirection, FaxStatus } from '../formats/call-records'
import type { ApiTransport, RequestOptions } from '../http/transport'
import type { DirectionFilter } from './list-filters'
import type { ListQuery, Page } from './paging'
import { createOperations, type Id } from './route'

export interface FaxRecord {
  id: number
  direction: FaxDirection
  status: FaxStatus
  read_at: string | null
}

interface FaxQuery extends ListQuery {
  pbx_id?: number | undefined
  extension_id?: number | undefined
  unread?: string | undefined
  direction?: FaxDirection | undefined
}

interface FaxSearch extends ListQuery {
  pbxId?: number | undefined
  extensionId?: number | undefined
  unread?: string | undefined
  direction?: DirectionFilter | undefined
}

export interface FaxRoutes {
  'GET /faxes/': { query: FaxQuery; answer: Page<FaxRecord> }
  'POST /faxes/': { body: FormData }
  'GET /faxes/unread-counts/': {
    query: { pbx_id: number }
    answer: { counts: { extension_id: number; unread_count: number }[] }
  }
  'GET /faxes/{id}/': { answer: FaxRecord }
  'DELETE /faxes/{id}/': unknown
  'PUT /faxes/{id}/resend/': unknown
  'PUT /faxes/{id}/move-to-virtual-fax/': { body: { extension_id: Id } }
  'PUT /faxes/{id}/mark-as-read/': unknown
  'PUT /faxes/{id}/mark-as-unread/': unknown
}

const SEND_TIMEOUT_MS = 60_000

export function createFaxes(transport: ApiTransport) {
  const { call, find, send } = createOperations<FaxRoutes>(transport)
  return {
    getFaxList: (
      { ordering = '-id', pbxId, offset, search, extensionId, unread, limit = 50, direction }: FaxSearch,
      options?: RequestOptions,
    ) =>
      find('GET /faxes/')(
        {
          ordering,
          pbx_id: pbxId,
          offset,
          search,
          extension_id: extensionId,
          unread,
          limit,
          direction: direction || undefined,
        },
        options,
      ),
    getFax: call('GET /faxes/{id}/'),
    getUnreadCounts: (pbxId: number, options?: RequestOptions) =>
      find('GET /faxes/unread-counts/')({ pbx_id: pbxId }, options),
    sendFax: (form: FormData, options?: RequestOptions) =>
      send('POST /faxes/')(form, { timeout: SEND_TIMEOUT_MS, ...options }),
    resendFax: call('PUT /faxes/{id}/resend/'),
    deleteFax: call('DELETE /faxes/{id}/'),
    moveFaxToVirtualFax: (id: Id, extensionId: Id) =>
      send('PUT /faxes/{id}/move-to-virtual-fax/')(id, { extension_id: extensionId }),
    markFaxAsRead: call('PUT /faxes/{id}/mark-as-read/'),
    markFaxAsUnread: call('PUT /faxes/{id}/mark-as-unread/'),
  }
}
