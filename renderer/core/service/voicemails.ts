import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders, type Id } from './route'

export interface VoicemailRecord {
  id: number
  /** The extension whose voicemail box contains the message. */
  extension_id: number
  read_at: string | null
  created_at: string
  length_in_seconds: number
  /** Null if the caller withheld it, like `caller_id_number`. */
  caller_id_name: string | null
  caller_id_number: string | null
  from_phone_number: { phone_number: string } | null
  /** A signed URL that expires. */
  file_url: string
  transcription?: string | null
}

interface VoicemailQuery extends ListQueryParams {
  pbx_id?: number | undefined
  extension_id?: number | undefined
  unread?: string | undefined
}

interface VoicemailSearch {
  pbxId?: number | undefined
  extensionId?: number | undefined
  search?: string | undefined
  limit?: number | undefined
  /** `all`, `true` or `false`. */
  unread?: string | undefined
  offset?: number | undefined
}

export interface VoicemailRoutes {
  'GET /voicemails/': { query: VoicemailQuery; response: Page<VoicemailRecord> }
  /** Fails with 403 if the user has no access to the voicemail box, and with 410 if the message is deleted. */
  'GET /voicemails/{id}/': { response: VoicemailRecord }
  'DELETE /voicemails/{id}/': unknown
  'PUT /voicemails/{id}/mark-as-read/': unknown
  'PUT /voicemails/{id}/mark-as-unread/': unknown
  'PUT /voicemails/{id}/move-to-extension/': { body: { extension_id: Id } }
}

export function createVoicemailApi(transport: ApiTransport) {
  const { call, list, remove, repeat, save } = createRequestBuilders<VoicemailRoutes>(transport)
  return {
    getVoicemails: (
      { pbxId, extensionId, search, limit = 25, unread, offset }: VoicemailSearch,
      options?: RequestOptions,
    ) =>
      list('GET /voicemails/')(
        { ordering: '-id', pbx_id: pbxId, extension_id: extensionId, search, limit, unread, offset },
        options,
      ),
    getVoicemail: call('GET /voicemails/{id}/'),
    markVoicemailRead: repeat('PUT /voicemails/{id}/mark-as-read/'),
    markVoicemailUnread: repeat('PUT /voicemails/{id}/mark-as-unread/'),
    deleteVoicemail: remove('DELETE /voicemails/{id}/'),
    moveVoicemail: (id: Id, extensionId: Id) =>
      save('PUT /voicemails/{id}/move-to-extension/', 'GET /voicemails/{id}/')(id, {
        extension_id: extensionId,
      }),
  }
}
