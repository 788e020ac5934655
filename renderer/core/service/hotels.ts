// Hotel rooms and wake-up calls on the gateway; calls and voicemails of the rooms on the main service. Most gateway
// requests identify a room by the uuid of its line.
import type { ApiTransport } from '../http/transport'
import { addEmptyCallParties, type CallRecord, type CallsQueryParams } from './calls'
import type { Page } from './pagination'
import { createRequestBuilders } from './route'

export const RoomStatus = { Dirty: 0, Clean: 1, Occupied: 2, Inspected: 3 } as const
export type RoomStatus = (typeof RoomStatus)[keyof typeof RoomStatus]

interface HotelSettings {
  /** The time at which all rooms become dirty each day, such as `05:00:00`. Null if staff reset them manually. */
  reset_schedule: string | null
}

/** A room. If number and name are missing, they come from the room's line. */
export interface HotelRoom {
  uuid: string
  extension_uuid?: string | null
  /** A `RoomStatus`. Newer releases of the service may add values. */
  status?: number
  /** Takes precedence over `status` if present. */
  status_code?: number
  wakeup_calls_count?: number
  id?: number
  number?: string
  name?: string
  hospitality?: boolean
  voicemail_count?: number | null
}

export interface WakeupCall {
  uuid: string
  extension_uuid?: string | null
  /** The time at which the phone rings, in ISO 8601. */
  wuc_timestamp?: string | null
  wakeup_timestamp?: { iso_8601_utc?: string; timestamp?: string; iso_8601_local?: string } | null
  activation_timestamp?: { iso_8601_utc?: string; timestamp?: string } | null
  done?: boolean | null
  /** 1 once the phone has rung. */
  status?: number | null
  answered_at?: string | null
  attempted_at?: string | null
  deleted_at?: string | null
  created_at?: string | null
  /** 1: created on a phone. 2: created in this app. */
  origination?: number | null
  attempt_count?: number | null
  room_number?: string | null
  room_name?: string | null
  display_status?: string | null
}

export interface NewWakeupCall {
  pbx_uuid: string
  extension_uuid: string
  wuc_timestamp: string
}

export interface RoomVoicemail {
  id: number
  is_unread?: boolean
  /** 0 while the voicemail is unread. */
  read_epoch?: number | null
  read_at?: string | null
  /** In seconds or milliseconds since 1970. */
  created_epoch?: number | null
  created_at?: string | null
  from_phone_number?: { phone_number?: string | null } | null
  caller_id_number?: string | null
}

export interface EmergencyCall {
  id: number | string
  /** The number of the room that made the emergency call. */
  src_ext: string
  call_time: string
  /** In seconds. */
  billable_duration: number
  destination_number?: string | null
}

interface HotelListQuery {
  limit?: number | undefined
  offset?: number | undefined
}

interface WakeupCallsQuery extends HotelListQuery {
  extension_uuid?: string | undefined
  /** Includes canceled and past wake-up calls. */
  include_deleted?: boolean | undefined
}

interface RoomVoicemailsQuery extends HotelListQuery {
  room_id: number
  pbx_id: number
  ordering?: string | undefined
  unread?: boolean | undefined
}

/** Requests to the gateway. */
interface HotelGatewayRoutes {
  'GET /hotels/v1/pbxes/{pbx_uuid}': { response: HotelSettings }
  'PATCH /hotels/v1/pbxes/{pbx_uuid}': { body: HotelSettings; response: HotelSettings }
  'GET /hotels/v1/pbxes/{pbx_uuid}/rooms': { query: HotelListQuery; response: Page<HotelRoom> }
  /** Changes all rooms of the hotel. */
  'PATCH /hotels/v1/pbxes/{pbx_uuid}/rooms': {
    body: { status: RoomStatus }
    response: { updated?: number } | null
  }
  /** The response contains only the changed fields. */
  'PATCH /hotels/v1/rooms/{extension_uuid}': { body: { status: RoomStatus }; response: Partial<HotelRoom> }
  'GET /hotels/v1/pbxes/{pbx_uuid}/wakeup-calls': { query: WakeupCallsQuery; response: Page<WakeupCall> }
  'POST /hotels/v1/pbxes/{pbx_uuid}/wakeup-calls': {
    body: NewWakeupCall | readonly NewWakeupCall[]
    /** The created call. For a list, the number of created calls. */
    response: (Partial<WakeupCall> & { created?: number; wakeup_calls?: WakeupCall[] }) | null
  }
  /** Deletes all wake-up calls of a room. */
  'DELETE /hotels/v1/pbxes/{pbx_uuid}/wakeup-calls': {
    query: { extension_uuid: string }
    response: { deleted?: number } | null
  }
  'DELETE /hotels/v1/wakeup-calls/{uuid}': unknown
}

/** Requests to the main service. */
interface HotelAppRoutes {
  'GET /app/v1/calls/': { query: CallsQueryParams; response: Page<CallRecord> }
  /** Emergency calls of the last seven days. */
  'GET /app/v1/call-history/emergency/': {
    query: { pbx_id: number }
    response: EmergencyCall[] | { results?: EmergencyCall[] }
  }
  'GET /app/v1/voicemails/hospitality/': { query: RoomVoicemailsQuery; response: Page<RoomVoicemail> }
  'POST /app/v1/voicemails/hospitality/clear/': {
    query: { room_id: number; pbx_id: number }
    response: { cleared_count: number }
  }
}

export interface HotelRoutes extends HotelGatewayRoutes, HotelAppRoutes {}

/** `transport` must be that of the gateway. */
export function createHotelGatewayApi(transport: ApiTransport) {
  const { call, find, list, remove, save, send } = createRequestBuilders<HotelGatewayRoutes>(transport)
  return {
    getSettings: call('GET /hotels/v1/pbxes/{pbx_uuid}'),
    changeSettings: save('PATCH /hotels/v1/pbxes/{pbx_uuid}'),
    listRooms: list('GET /hotels/v1/pbxes/{pbx_uuid}/rooms'),
    resetAllRooms: send('PATCH /hotels/v1/pbxes/{pbx_uuid}/rooms'),
    updateRoom: send('PATCH /hotels/v1/rooms/{extension_uuid}'),
    listWakeupCalls: list('GET /hotels/v1/pbxes/{pbx_uuid}/wakeup-calls'),
    createWakeupCalls: send('POST /hotels/v1/pbxes/{pbx_uuid}/wakeup-calls'),
    clearWakeupCalls: find('DELETE /hotels/v1/pbxes/{pbx_uuid}/wakeup-calls'),
    deleteWakeupCall: remove('DELETE /hotels/v1/wakeup-calls/{uuid}'),
  }
}

export function createHotelApi(transport: ApiTransport) {
  const { find, list } = createRequestBuilders<HotelAppRoutes>(transport)
  return {
    listIncomingCalls: list('GET /app/v1/calls/', { complete: addEmptyCallParties }),
    listEmergencyCalls: list('GET /app/v1/call-history/emergency/'),
    listRoomVoicemails: list('GET /app/v1/voicemails/hospitality/'),
    clearRoomVoicemails: find('POST /app/v1/voicemails/hospitality/clear/'),
    transport,
  }
}
