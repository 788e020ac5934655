import type { ApiTransport, RequestOptions } from '../http/transport'
import type {
  CallQueueChanges,
  ConferenceRoomChanges,
  ExtensionRecord,
  ExtensionType,
  LineChanges,
  LineMassEdit,
  MobileDevice,
  NewCallQueue,
  NewConferenceRoom,
  NewLine,
  NewRingGroup,
  NewSharedVoicemail,
  NewVirtualFax,
  ReadFlag,
  RingGroupChanges,
  SharedVoicemailChanges,
  VirtualFaxChanges,
} from './extension-records'
import type { ListQuery, Page } from './paging'
import { createOperations, type Id } from './route'

interface NamedRecord {
  id: number
  name: string
}

interface ExtensionRights {
  can_edit?: boolean
  can_update?: boolean
  can_delete?: boolean
}

export interface Extension extends ExtensionRights {
  id: number
  uuid: string
  number: string
  name: string
  /** One of `ExtensionType`, or that of the system's own extensions. */
  type: string
  voicemail_enabled?: ReadFlag
  /** Of a voicemail box that the user may hear. */
  voicemail_status?: { unread_count?: number | null } | null
  /** Out of service where either of them says no. */
  active?: ReadFlag
  is_active?: ReadFlag
  created_at?: string
  updated_at?: string
  pbx?: NamedRecord & { uuid: string }
  omit_from_directory?: ReadFlag
  /** Rights that nobody has set count as given: the service decides. */
  permissions?: ExtensionRights
  // Of lines:
  assigned_user?: NamedRecord | null
  assigned_profile?: NamedRecord | null
  location?: NamedRecord | null
}

/** With all that its form shows. */
export type ExtensionDetails = Extension & ExtensionRecord
/** The same, once its type has been looked at. @public */
export type DetailsOf<Type extends ExtensionType> = Extract<ExtensionDetails, { type: Type }>

/** A line with what a hotel needs to know of it. */
export interface ExtensionLine {
  id: number
  extension_uuid?: string | null
  number: string
  name: string
  /** Whether it is a room. */
  hospitality: boolean
  /** The code of its state, an underscore, and since when: `1_2027-03-01 09:05:00`. */
  hospitality_status?: string | null
  voicemail_time_zone?: string | null
}

/** The `type` that the service gives a `Line`, a `CallQueue` … */
export function toExtensionType<Type extends string>(type: Type): `Extension${Type}` {
  return `Extension${type}`
}

/** How a softphone registers as the extension `sip:<username>@<domain>`, at one of the servers. */
export interface SipConnectionInfo {
  domain: string
  display_name: string
  username: string
  password: string
  registration_servers: { sip_host: string; sip_port: number }[]
}

interface ExtensionQuery extends ListQuery {
  pbx_id?: number | undefined
  type?: string | undefined
  include_voicemail_status?: boolean | undefined
}

export interface AdministratedQuery extends ListQuery {
  pbx_id: number
  type?: string | undefined
  status_filter?: 'active' | 'inactive' | undefined
  /** Any of them. */
  assigned_user_id?: readonly number[] | undefined
  location_id?: readonly number[] | undefined
}

interface NewDialPlan {
  pbx_id: number
  name: string
  number: string | number
  omit_from_directory?: boolean | undefined
}

type EmptyBody = Record<string, never>

export interface ExtensionRoutes {
  'GET /app/v1/extensions/': { query: AdministratedQuery; answer: Page<Extension> }
  'GET /app/v1/extensions/{id}/': { answer: ExtensionDetails }
  'PATCH /app/v1/extensions/{id}/': {
    body:
      | LineChanges
      | Partial<VirtualFaxChanges>
      | Partial<SharedVoicemailChanges>
      | { name: string; number: string; omit_from_directory: 0 | 1 }
      | { hospitality: boolean }
    answer: ExtensionDetails
  }
  'DELETE /app/v1/extensions/{id}/': unknown
  /** Makes rooms of lines, or no longer. */
  'PATCH /app/v1/extensions/bulk-hospitality/': {
    body: { extension_ids: number[]; hospitality: boolean }
    answer: { updated_count: number; failed_count: number }
  }
  'PUT /app/v1/extensions/{id}/user-groups/': { body: { user_group_ids: number[] } }
  'POST /app/v1/extensions/{id}/resend-secure-fax-link/': { body: EmptyBody }
  'POST /app/v1/extensions/{id}/clear-dial-now/': { body: EmptyBody }
  'GET /app/v1/extensions/{id}/mobile-devices/': { answer: MobileDevice[] }

  'GET /extensions/': { query: ExtensionQuery; answer: Page<Extension> }
  'GET /extensions/select/': { query: ExtensionQuery; answer: Page<Extension> }
  'GET /extensions/{id}/': { answer: Extension }
  'GET /extensions/{id}/sip-connection-info/': { answer: SipConnectionInfo }
  'GET /extensions/{id}/call-queues/agent/': unknown
  'PUT /extensions/{id}/call-queues/log-in/': unknown
  'PUT /extensions/{id}/call-queues/log-out/': unknown

  'POST /app/v1/pbxes/{pbxId}/extensions/': {
    body: { name: string; number: number; type: 'ExtensionDialPlan'; omit_from_directory: 0 | 1 }
    answer: Extension
  }
  'GET /app/v1/pbxes/{pbxId}/extension-lines/': { answer: ExtensionLine[] }
  'POST /app/v1/pbxes/{pbxId}/extension-lines/': { body: NewLine; answer: ExtensionDetails }
  'POST /app/v1/pbxes/{pbxId}/extension-lines/bulk-update-location/': {
    body: { pbx_id: number; extension_ids: number[]; location_id: number }
  }
  'POST /app/v1/pbxes/{pbxId}/extension-lines/mass-edit/': {
    body: { pbx_id: number; extension_ids: number[] } & LineMassEdit
    answer: { updated?: number }
  }
  /** The phones, groups and queues that named it name the other one from now on. */
  'POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/delete-and-reassign/': {
    body: { reassign_to_extension_id: number }
  }
  'PUT /app/v1/pbxes/{pbxId}/extension-lines/{id}/reset-sip-secret/': { body: EmptyBody }
  /** Reboots the phones whose first line it is. */
  'POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/set-active-state/': { body: { active: boolean } }
  'GET /app/v1/pbxes/{pbxId}/shared-voicemail-box/': {
    answer: Extension[] | { results: Extension[] }
  }
  'POST /app/v1/pbxes/{pbxId}/shared-voicemail-box/': { body: NewSharedVoicemail; answer: ExtensionDetails }
  'POST /app/v1/pbxes/{pbxId}/ring-groups/': { body: NewRingGroup; answer: ExtensionDetails }
  'PUT /app/v1/pbxes/{pbxId}/ring-groups/{id}/': {
    body: Partial<RingGroupChanges>
    answer: ExtensionDetails
  }
  'POST /app/v1/pbxes/{pbxId}/call-queues/': { body: NewCallQueue; answer: ExtensionDetails }
  'PUT /app/v1/pbxes/{pbxId}/call-queues/{id}/': {
    body: Partial<CallQueueChanges>
    answer: ExtensionDetails
  }
  'POST /app/v1/pbxes/{pbxId}/conference-rooms/': { body: NewConferenceRoom; answer: ExtensionDetails }
  'PUT /app/v1/pbxes/{pbxId}/conference-rooms/{id}/': {
    body: Partial<ConferenceRoomChanges>
    answer: ExtensionDetails
  }
  'GET /app/v1/pbxes/{pbxId}/virtual-fax-machines/': {
    answer: Page<Pick<Extension, 'id' | 'name' | 'number'>>
  }
  'POST /app/v1/pbxes/{pbxId}/virtual-fax-machines/': { body: NewVirtualFax; answer: ExtensionDetails }
}

export function createExtensions(transport: ApiTransport) {
  const { call, list, send } = createOperations<ExtensionRoutes>(transport)
  return {
    /** Everybody's, as administrators see them. It repeats a key for each value that may be meant. */
    getExtensions: list('GET /app/v1/extensions/', { repeatsKeys: true }),
    getExtension: call('GET /app/v1/extensions/{id}/'),
    /** The lines of the signed-in user alone; `getAllExtensions` finds everybody's. */
    listLegacy: list('GET /extensions/'),
    getExtensionInfo: call('GET /extensions/{id}/'),
    getAllExtensions: list('GET /extensions/select/'),
    getSipConnectionInfo: call('GET /extensions/{id}/sip-connection-info/'),
    getExtensionLines: list('GET /app/v1/pbxes/{pbxId}/extension-lines/'),
    getSharedVoicemailBoxes: list('GET /app/v1/pbxes/{pbxId}/shared-voicemail-box/'),
    getVirtualFaxMachines: list('GET /app/v1/pbxes/{pbxId}/virtual-fax-machines/'),

    createExtensionDialPlan: (
      { pbx_id, name, number, omit_from_directory }: NewDialPlan,
      options?: RequestOptions,
    ) =>
      send('POST /app/v1/pbxes/{pbxId}/extensions/')(
        pbx_id,
        {
          name,
          number: Number.parseInt(String(number), 10),
          type: 'ExtensionDialPlan',
          omit_from_directory: omit_from_directory ? 1 : 0,
        },
        options,
      ),
    createLine: send('POST /app/v1/pbxes/{pbxId}/extension-lines/'),
    createRingGroup: send('POST /app/v1/pbxes/{pbxId}/ring-groups/'),
    createCallQueue: send('POST /app/v1/pbxes/{pbxId}/call-queues/'),
    createConferenceRoom: send('POST /app/v1/pbxes/{pbxId}/conference-rooms/'),
    createVirtualFaxMachine: send('POST /app/v1/pbxes/{pbxId}/virtual-fax-machines/'),
    createSharedVoicemailBox: send('POST /app/v1/pbxes/{pbxId}/shared-voicemail-box/'),

    changeRooms: send('PATCH /app/v1/extensions/bulk-hospitality/'),
    updateExtension: send('PATCH /app/v1/extensions/{id}/'),
    updateRingGroup: send('PUT /app/v1/pbxes/{pbxId}/ring-groups/{id}/'),
    updateCallQueue: send('PUT /app/v1/pbxes/{pbxId}/call-queues/{id}/'),
    updateConferenceRoom: send('PUT /app/v1/pbxes/{pbxId}/conference-rooms/{id}/'),
    updateUserGroups: send('PUT /app/v1/extensions/{id}/user-groups/'),
    deleteExtension: call('DELETE /app/v1/extensions/{id}/'),
    deleteAndReassign: send('POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/delete-and-reassign/'),

    resendSecureFaxLink: (id: Id) => send('POST /app/v1/extensions/{id}/resend-secure-fax-link/')(id, {}),
    bulkUpdateLocation: send('POST /app/v1/pbxes/{pbxId}/extension-lines/bulk-update-location/'),
    massEdit: send('POST /app/v1/pbxes/{pbxId}/extension-lines/mass-edit/'),
    resetSipSecret: (pbxId: Id, id: Id) =>
      send('PUT /app/v1/pbxes/{pbxId}/extension-lines/{id}/reset-sip-secret/')(pbxId, id, {}),
    clearDialNow: (id: Id) => send('POST /app/v1/extensions/{id}/clear-dial-now/')(id, {}),
    getMobileDevices: list('GET /app/v1/extensions/{id}/mobile-devices/'),
    setActiveState: send('POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/set-active-state/'),

    getQueueAgentStatus: call('GET /extensions/{id}/call-queues/agent/'),
    queueLogin: call('PUT /extensions/{id}/call-queues/log-in/'),
    queueLogout: call('PUT /extensions/{id}/call-queues/log-out/'),
  }
}
