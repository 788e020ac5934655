import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders, type Id } from './route'

export const VoipProfileType = { Bot: 'bot', User: 'user' } as const
export type VoipProfileType = (typeof VoipProfileType)[keyof typeof VoipProfileType]

/** The VoIP profile of a user or a bot. Lines are assigned to it. */
export interface LineAssignee {
  id: number
  full_name: string
  /** The service may send `first_name` or `name` instead of `full_name`. */
  first_name?: string | null
  name?: string | null
  subject_type?: VoipProfileType
  /** The id of the user or bot that answers calls. */
  subject_id?: number
}

interface VoipProfileQuery extends ListQueryParams {
  pbx_id?: number | undefined
  subject_type?: VoipProfileType | undefined
  paginate?: false | undefined
}

export interface VoipProfileRoutes {
  'GET /app/v1/voip-profiles/': { query: VoipProfileQuery; response: Page<LineAssignee> }
  'POST /app/v1/voip-profiles/': { body: object }
  'DELETE /app/v1/voip-profiles/{id}/': unknown
  'GET /internal/v1/pbxes/{pbxId}/voip-profile-uac-settings/': { query: { subject_id: Id } }
}

export function createVoipProfileApi(transport: ApiTransport) {
  const { find, list, remove, send } = createRequestBuilders<VoipProfileRoutes>(transport)
  return {
    list: list('GET /app/v1/voip-profiles/', {
      complete: profile => ({
        ...profile,
        full_name: profile.full_name || profile.first_name || profile.name || '',
      }),
    }),
    create: send('POST /app/v1/voip-profiles/'),
    delete: remove('DELETE /app/v1/voip-profiles/{id}/'),
    getUacSettings: (pbxId: Id, subjectId: Id, options?: RequestOptions) =>
      find('GET /internal/v1/pbxes/{pbxId}/voip-profile-uac-settings/')(
        pbxId,
        { subject_id: subjectId },
        options,
      ),
  }
}
