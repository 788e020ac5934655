/*
 * Declares the requests about extensions and turns them into callable functions. `ExtensionRoutes`
 * ties each method and path to the types of its query, body and response, and `createExtensionApi`
 * hands that map to `createRequestBuilders`, then picks a builder for each route. Lists yield
 * `Extension` or a smaller record, while creating or changing an extension usually yields
 * `ExtensionDetails`, which can be narrowed by its `type`. The module keeps no state: each API
 * object works through the transport it was created with.
 */
import type { ApiTransport, RequestOptions } from '../http/transport'
import type {
  CallQueueRequestBody,
  ConferenceRoomRequestBody,
  ExtensionType,
  FlagOrBoolean,
  LineExtensionChanges,
  LineMassEdit,
  MobileDevice,
  NewCallQueue,
  NewConferenceRoom,
  NewLineExtension,
  NewRingGroup,
  NewSharedVoicemail,
  NewVirtualFax,
  RingGroupRequestBody,
  SharedVoicemailRequestBody,
  TypeSpecificExtensionFields,
  VirtualFaxRequestBody,
} from './extension-records'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders, type Id } from './route'

interface NamedRecord {
  id: number
  name: string
}

/**
 * An extension carries these rights twice, directly and under `permissions`, so look in both
 * places. Compare with `false` instead of testing for truth, or a missing right would look like a
 * denied one.
 */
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
  /** An `ExtensionType`, or the type of system extensions. */
  type: string
  /**
   * `Boolean` turns a missing value into false as well, so handle undefined first where "not sent"
   * and "off" must differ.
   */
  voicemail_enabled?: FlagOrBoolean
  /** Only present if the user may listen to the voicemail box. */
  voicemail_status?: { unread_count?: number | null } | null
  /** The extension is inactive if either `active` or `is_active` is off. */
  active?: FlagOrBoolean
  /**
   * A missing flag isn't an off flag: with `active: 1` and no `is_active`, neither is off, so the
   * extension is active.
   */
  is_active?: FlagOrBoolean
  created_at?: string
  updated_at?: string
  pbx?: NamedRecord & { uuid: string }
  omit_from_directory?: FlagOrBoolean
  /** Missing permissions count as granted: the service checks each request anyway. */
  permissions?: ExtensionRights
  // Only lines have the following fields.
  assigned_user?: NamedRecord | null
  assigned_profile?: NamedRecord | null
  location?: NamedRecord | null
}

/** An extension with all fields of its form. */
export type ExtensionDetails = Extension & TypeSpecificExtensionFields
/** The details of an extension of a certain type. */
export type ExtensionDetailsOf<Type extends ExtensionType> = Extract<ExtensionDetails, { type: Type }>

/** A line with its hospitality fields. */
export interface ExtensionLine {
  id: number
  /**
   * The hotel requests take the uuid of a line, not its numeric `id`. It can be missing or null,
   * so check it before using it in a path.
   */
  extension_uuid?: string | null
  number: string
  name: string
  /** Whether the line belongs to a hotel room. */
  hospitality: boolean
  /** The `RoomStatus` and the time of its last change, such as `1_2027-03-01 09:05:00`. */
  hospitality_status?: string | null
  voicemail_time_zone?: string | null
}

/** Returns the `type` in the API for a short name, such as `ExtensionLine` for `Line`. */
export function toExtensionType<Type extends string>(type: Type): `Extension${Type}` {
  // Only adds the prefix and doesn't check that the result exists. Pass the ending of the API
  // value, not a key of `ExtensionType`: `VirtualFaxMachine` gives `ExtensionVirtualFaxMachine`,
  // but the key `VirtualFax` would give `ExtensionVirtualFax`, which isn't among the values. The
  // generic return type keeps the literal, so the result can still narrow a union.
  return `Extension${type}`
}

/** Credentials for registering a softphone as `sip:<username>@<domain>` with one of the servers. */
export interface SipConnectionInfo {
  domain: string
  display_name: string
  username: string
  password: string
  registration_servers: { sip_host: string; sip_port: number }[]
}

/**
 * The explicit `| undefined` lets callers pass a filter that isn't set, even if the compiler runs
 * with `exactOptionalPropertyTypes`.
 */
interface ExtensionQuery extends ListQueryParams {
  pbx_id?: number | undefined
  type?: string | undefined
  include_voicemail_status?: boolean | undefined
}

export interface ExtensionsQueryParams extends ListQueryParams {
  pbx_id: number
  type?: string | undefined
  status_filter?: 'active' | 'inactive' | undefined
  /** Matches extensions that are assigned to any of these users. */
  assigned_user_id?: readonly number[] | undefined
  /**
   * Of the lists below, only `getExtensions`, which takes these array filters, sets `repeatsKeys`.
   */
  location_id?: readonly number[] | undefined
}

/**
 * Holds values as a form has them. `createExtensionDialPlan` moves `pbx_id` into the path and
 * converts the number and the flag for the body.
 */
interface NewDialPlan {
  pbx_id: number
  name: string
  number: string | number
  omit_from_directory?: boolean | undefined
}

/**
 * Accepts `{}` but no object with a known property. The type `{}` itself would accept nearly any
 * value.
 */
type EmptyBody = Record<string, never>

/**
 * Keys consist of the method, a space and the path, and must match the strings in
 * `createExtensionApi` exactly, including the final slash. Callers pass the values for the
 * placeholders in the order of the path, followed by the body. `unknown` marks routes whose body
 * and response aren't described.
 */
export interface ExtensionRoutes {
  'GET /app/v1/extensions/': { query: ExtensionsQueryParams; response: Page<Extension> }
  'GET /app/v1/extensions/{id}/': { response: ExtensionDetails }
  'PATCH /app/v1/extensions/{id}/': {
    /**
     * The union isn't tied to the type of the extension that `id` names, so the compiler accepts
     * voicemail box settings for a line. Callers must choose the fields that fit. Note that
     * `omit_from_directory` is a boolean for lines but 0 or 1 in the other variants.
     */
    body:
      | LineExtensionChanges
      | Partial<VirtualFaxRequestBody>
      | Partial<SharedVoicemailRequestBody>
      | { name: string; number: string; omit_from_directory: 0 | 1 }
      | { hospitality: boolean }
    response: ExtensionDetails
  }
  'DELETE /app/v1/extensions/{id}/': unknown
  /** Marks lines as hotel rooms, or removes the mark. */
  'PATCH /app/v1/extensions/bulk-hospitality/': {
    body: { extension_ids: number[]; hospitality: boolean }
    /**
     * A request can succeed in part: for ten ids, 8 updated and 2 failed is a possible answer. The
     * failed ids aren't listed, so reload the lines to find them.
     */
    response: { updated_count: number; failed_count: number }
  }
  'PUT /app/v1/extensions/{id}/user-groups/': { body: { user_group_ids: number[] } }
  'POST /app/v1/extensions/{id}/resend-secure-fax-link/': { body: EmptyBody }
  'POST /app/v1/extensions/{id}/clear-dial-now/': { body: EmptyBody }
  'GET /app/v1/extensions/{id}/mobile-devices/': { response: MobileDevice[] }

  'GET /extensions/': { query: ExtensionQuery; response: Page<Extension> }
  'GET /extensions/select/': { query: ExtensionQuery; response: Page<Extension> }
  'GET /extensions/{id}/': { response: Extension }
  'GET /extensions/{id}/sip-connection-info/': { response: SipConnectionInfo }
  'GET /extensions/{id}/call-queues/agent/': unknown
  'PUT /extensions/{id}/call-queues/log-in/': unknown
  'PUT /extensions/{id}/call-queues/log-out/': unknown

  'POST /app/v1/pbxes/{pbxId}/extensions/': {
    /**
     * Unlike the other routes that create extensions, this one takes `number` as a number, not a
     * string.
     */
    body: { name: string; number: number; type: 'ExtensionDialPlan'; omit_from_directory: 0 | 1 }
    response: Extension
  }
  'GET /app/v1/pbxes/{pbxId}/extension-lines/': { response: ExtensionLine[] }
  'POST /app/v1/pbxes/{pbxId}/extension-lines/': { body: NewLineExtension; response: ExtensionDetails }
  'POST /app/v1/pbxes/{pbxId}/extension-lines/bulk-update-location/': {
    body: { pbx_id: number; extension_ids: number[]; location_id: number }
  }
  'POST /app/v1/pbxes/{pbxId}/extension-lines/mass-edit/': {
    /**
     * The changes lie beside the ids at the top level, and the same values apply to each listed
     * line.
     */
    body: { pbx_id: number; extension_ids: number[] } & LineMassEdit
    /**
     * May be missing, which doesn't mean that no line was updated.
     */
    response: { updated?: number }
  }
  /** Deletes a line. Phones, groups and queues that used it will use the line in the body. */
  'POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/delete-and-reassign/': {
    /**
     * Must name a line other than the one in the path, which is about to be deleted.
     */
    body: { reassign_to_extension_id: number }
  }
  'PUT /app/v1/pbxes/{pbxId}/extension-lines/{id}/reset-sip-secret/': { body: EmptyBody }
  /** Activates or deactivates a line, and reboots the phones that have it as their first line. */
  'POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/set-active-state/': { body: { active: boolean } }
  'GET /app/v1/pbxes/{pbxId}/shared-voicemail-box/': {
    /**
     * The extensions come either as a bare array or under `results`, so the response can't be read
     * as a `Page`.
     */
    response: Extension[] | { results: Extension[] }
  }
  'POST /app/v1/pbxes/{pbxId}/shared-voicemail-box/': { body: NewSharedVoicemail; response: ExtensionDetails }
  'POST /app/v1/pbxes/{pbxId}/ring-groups/': { body: NewRingGroup; response: ExtensionDetails }
  'PUT /app/v1/pbxes/{pbxId}/ring-groups/{id}/': {
    body: Partial<RingGroupRequestBody>
    response: ExtensionDetails
  }
  'POST /app/v1/pbxes/{pbxId}/call-queues/': { body: NewCallQueue; response: ExtensionDetails }
  'PUT /app/v1/pbxes/{pbxId}/call-queues/{id}/': {
    body: Partial<CallQueueRequestBody>
    response: ExtensionDetails
  }
  'POST /app/v1/pbxes/{pbxId}/conference-rooms/': { body: NewConferenceRoom; response: ExtensionDetails }
  'PUT /app/v1/pbxes/{pbxId}/conference-rooms/{id}/': {
    body: Partial<ConferenceRoomRequestBody>
    response: ExtensionDetails
  }
  'GET /app/v1/pbxes/{pbxId}/virtual-fax-machines/': {
    response: Page<Pick<Extension, 'id' | 'name' | 'number'>>
  }
  'POST /app/v1/pbxes/{pbxId}/virtual-fax-machines/': { body: NewVirtualFax; response: ExtensionDetails }
}

/**
 * Members are wrapped in a function of their own only where input needs converting or an empty
 * body must be filled in; the others are the builders' functions as they are. The three `save`
 * calls with PUT also name the route that reads an extension, since their own paths have no GET
 * route.
 */
export function createExtensionApi(transport: ApiTransport) {
  const { call, list, remove, repeat, save, send } = createRequestBuilders<ExtensionRoutes>(transport)
  return {
    /** Lists the extensions of all users, for administrators. */
    getExtensions: list('GET /app/v1/extensions/', { repeatsKeys: true }),
    getExtension: call('GET /app/v1/extensions/{id}/'),
    /** Lists only the extensions of the signed-in user. `getAllExtensions` lists those of all users. */
    listLegacy: list('GET /extensions/'),
    getExtensionInfo: call('GET /extensions/{id}/'),
    getAllExtensions: list('GET /extensions/select/'),
    getSipConnectionInfo: call('GET /extensions/{id}/sip-connection-info/'),
    getExtensionLines: list('GET /app/v1/pbxes/{pbxId}/extension-lines/'),
    getSharedVoicemailBoxes: list('GET /app/v1/pbxes/{pbxId}/shared-voicemail-box/'),
    getVirtualFaxMachines: list('GET /app/v1/pbxes/{pbxId}/virtual-fax-machines/'),

    // `String` comes first because `parseInt` expects a string: 801 and '801' both become 801. The
    // input must start with digits, as anything else gives NaN. A missing `omit_from_directory` is
    // sent as 0.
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
    updateExtension: save('PATCH /app/v1/extensions/{id}/'),
    updateRingGroup: save('PUT /app/v1/pbxes/{pbxId}/ring-groups/{id}/', 'GET /app/v1/extensions/{id}/'),
    updateCallQueue: save('PUT /app/v1/pbxes/{pbxId}/call-queues/{id}/', 'GET /app/v1/extensions/{id}/'),
    updateConferenceRoom: save(
      'PUT /app/v1/pbxes/{pbxId}/conference-rooms/{id}/',
      'GET /app/v1/extensions/{id}/',
    ),
    updateUserGroups: send('PUT /app/v1/extensions/{id}/user-groups/'),
    deleteExtension: remove('DELETE /app/v1/extensions/{id}/'),
    deleteAndReassign: send('POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/delete-and-reassign/'),

    // Supplies the empty body, so callers pass just the id. It takes no request options.
    resendSecureFaxLink: (id: Id) => send('POST /app/v1/extensions/{id}/resend-secure-fax-link/')(id, {}),
    bulkUpdateLocation: repeat('POST /app/v1/pbxes/{pbxId}/extension-lines/bulk-update-location/'),
    massEdit: repeat('POST /app/v1/pbxes/{pbxId}/extension-lines/mass-edit/'),
    // Both ids have the same type, so the compiler won't notice if they are swapped: the PBX comes
    // first, as in the path.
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
