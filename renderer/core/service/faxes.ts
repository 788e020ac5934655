import type { FaxDirection, FaxStatus } from '../formats/call-records'
import type { ApiTransport, RequestOptions } from '../http/transport'
import { uploadWithStallTimeout } from '../http/upload-with-stall-timeout'
import type { DirectionFilter } from './list-filters'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders, type Id } from './route'

export interface FaxRecord {
  id: number
  direction: FaxDirection
  status: FaxStatus
  /** Null if the sender withheld the number. */
  from_phone_number: { phone_number: string } | null
  to_phone_number: { phone_number: string } | null
  /** The virtual fax machine that contains the fax. */
  extension: { id: number; name: string } | null
  read_at: string | null
  /** The time at which the fax was received, or submitted for sending. */
  created_at: string
  /** The time at which the fax was sent. */
  sent_at: string | null
  /** A signed URL of the PDF that expires. Null until the document is ready. */
  file_url: string | null
  file_name: string
  /** A small image of the first page. */
  thumbnail_url: string | null
}

interface MarkReadResponse {
  message: string
  read_at: string
}

interface FaxQuery extends ListQueryParams {
  pbx_id?: number | undefined
  extension_id?: number | undefined
  unread?: string | undefined
  direction?: FaxDirection | undefined
}

interface FaxSearch extends ListQueryParams {
  pbxId?: number | undefined
  extensionId?: number | undefined
  unread?: string | undefined
  direction?: DirectionFilter | undefined
}

export interface FaxRoutes {
  'GET /faxes/': { query: FaxQuery; response: Page<FaxRecord> }
  'POST /faxes/': { body: FormData }
  'GET /faxes/unread-counts/': {
    query: { pbx_id: number }
    response: { counts: { extension_id: number; unread_count: number }[] }
  }
  'GET /faxes/{id}/': { response: FaxRecord }
  'DELETE /faxes/{id}/': unknown
  'PUT /faxes/{id}/resend/': unknown
  'PUT /faxes/{id}/move-to-virtual-fax/': { body: { extension_id: Id } }
  'PUT /faxes/{id}/mark-as-read/': { response: MarkReadResponse }
  'PUT /faxes/{id}/mark-as-unread/': { response: MarkReadResponse }
}

/** Longer than for other uploads, because the service processes all pages before it responds. */
const STALL_TIMEOUT_MS = 60_000

export function createFaxApi(transport: ApiTransport) {
  const { call, find, list, remove, repeat, save, send } = createRequestBuilders<FaxRoutes>(transport)
  return {
    getFaxList: (
      { ordering = '-id', pbxId, offset, search, extensionId, unread, limit = 50, direction }: FaxSearch,
      options?: RequestOptions,
    ) =>
      list('GET /faxes/')(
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
      uploadWithStallTimeout(
        options,
        uploadOptions => send('POST /faxes/')(form, uploadOptions),
        STALL_TIMEOUT_MS,
      ),
    resendFax: call('PUT /faxes/{id}/resend/'),
    deleteFax: remove('DELETE /faxes/{id}/'),
    moveFaxToVirtualFax: (id: Id, extensionId: Id) =>
      save('PUT /faxes/{id}/move-to-virtual-fax/', 'GET /faxes/{id}/')(id, { extension_id: extensionId }),
    markFaxAsRead: repeat('PUT /faxes/{id}/mark-as-read/'),
    markFaxAsUnread: repeat('PUT /faxes/{id}/mark-as-unread/'),
  }
}
