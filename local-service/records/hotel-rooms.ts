// The rooms of the hotel: their cleaning status, voicemails and emergency calls.
import { type EmergencyCall, type HotelRoom, RoomStatus, type RoomVoicemail } from '@/core/service/hotels'
import { listPage } from '../collection'
import type { ControlPageCommands, ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import {
  createHotelRoomExtension,
  HOTEL_PBX_ID,
  HOTEL_ROOM_EXTENSION_COUNT,
  type SeedExtension,
  type SeedUser,
  toUuid,
} from '../seed'
import wakeupCalls from './wakeup-calls'

interface Room {
  uuid: string
  extension_uuid: string
  /** The id of its extension. One room has none. */
  id?: number
  number?: string
  name?: string
  status: RoomStatus
}

type StoredVoicemail = RoomVoicemail & { room_id: number; created_epoch: number }

const ROOMS_AT_START = 60
const MANY_WAKEUP_CALLS = 20_000
const DAY_MS = 24 * 60 * 60_000
const STATUSES = [
  RoomStatus.Dirty,
  RoomStatus.Occupied,
  RoomStatus.Clean,
  RoomStatus.Occupied,
  RoomStatus.Inspected,
]
/** Rooms whose records contain all data of their extension. */
const COMPLETE = new Set(['101', '102', '201'])
const GUEST_FROM_FAR_AWAY = '105'

export default function hotelRooms({ seed, now, get }: ServiceContext) {
  const wakeups = get(wakeupCalls)
  const startedAt = now()
  const rooms: Room[] = [
    ...Array.from({ length: ROOMS_AT_START }, (_, index) => createRoom(index)),
    { uuid: toUuid('d', 9999), extension_uuid: toUuid('e', 9999), status: RoomStatus.Dirty },
  ]
  const settings: { reset_schedule: string | null } = { reset_schedule: '05:00:00' }
  const voicemails: StoredVoicemail[] = []
  const emergencies: EmergencyCall[] = []
  for (const number of ['101', '101', '201']) leaveVoicemail(number)

  function createRoom(index: number): Room {
    const { id, uuid, number, name } = createHotelRoomExtension(index)
    const status = STATUSES[index % STATUSES.length] ?? RoomStatus.Dirty
    return { uuid: toUuid('d', id), extension_uuid: uuid, id, number, name, status }
  }

  function findRoom(number: string): Required<Room> {
    const room = rooms.find((entry): entry is Required<Room> => entry.number === number)
    if (!room) throw new Error(`The hotel has no room ${number}.`)
    return room
  }

  function checkHotel(person: SeedUser, pbx: string): void {
    const hotel = seed.pbxes.find(({ id, uuid }) => uuid === pbx || String(id) === pbx)
    if (hotel?.id !== HOTEL_PBX_ID || !person.pbx_ids.includes(HOTEL_PBX_ID))
      throw new HttpError(404, { message: 'Not found.' })
  }

  function toResponse(
    { id, number = '', name = '', ...room }: Room,
    wakeupCounts = wakeups.countByRoom(),
  ): HotelRoom {
    return {
      ...room,
      wakeup_calls_count: wakeupCounts.get(room.extension_uuid) ?? 0,
      ...(id !== undefined &&
        COMPLETE.has(number) && {
          id,
          number,
          name,
          hospitality: true,
          voicemail_count: voicemails.filter(({ room_id }) => room_id === id).length,
        }),
    }
  }

  function clearVoicemails(roomId: number | undefined): number {
    const remaining = voicemails.filter(({ room_id }) => room_id !== roomId)
    const cleared = voicemails.length - remaining.length
    voicemails.splice(0, voicemails.length, ...remaining)
    return cleared
  }

  function leaveVoicemail(number = '101', from = '+12025550147'): void {
    const created_epoch = Math.floor(now() / 1000)
    voicemails.unshift({
      id: Math.max(0, ...voicemails.map(({ id }) => id)) + 1,
      room_id: findRoom(number).id,
      read_epoch: 0,
      created_epoch,
      from_phone_number: { phone_number: from },
    })
  }

  function callForHelp(number = '101'): void {
    emergencies.unshift({
      id: emergencies.length + 1,
      src_ext: number,
      call_time: new Date(now()).toISOString(),
      billable_duration: 185,
      destination_number: '999',
    })
  }

  /** Adds rooms up to 500, and 20,000 past wake-up calls. */
  function addManyRooms(): void {
    for (let index = rooms.length - 1; index < HOTEL_ROOM_EXTENSION_COUNT; index++)
      rooms.push(createRoom(index))
    wakeups.addPast(MANY_WAKEUP_CALLS)
  }

  return {
    /** Returns the hotel fields in the record of an extension. */
    getRoomFields(lineUuid: string) {
      const room = rooms.find(({ extension_uuid }) => extension_uuid === lineUuid)
      return {
        hospitality: room !== undefined,
        hospitality_status: room ? `${room.status}_${new Date(startedAt).toISOString()}` : null,
        // This guest hears the time of another time zone.
        voicemail_time_zone: room?.number === GUEST_FROM_FAR_AWAY ? 'America/New_York' : null,
      }
    },
    setRoom({ id, uuid, number, name }: SeedExtension, isRoom: boolean): void {
      const index = rooms.findIndex(({ extension_uuid }) => extension_uuid === uuid)
      if (index >= 0 && !isRoom) rooms.splice(index, 1)
      if (index >= 0 || !isRoom) return
      rooms.push({ uuid: toUuid('d', id), extension_uuid: uuid, id, number, name, status: RoomStatus.Dirty })
    },
    getStatus: (number: string): RoomStatus => findRoom(number).status,
    leaveVoicemail,
    callForHelp,

    addManyRooms,

    fields: { room: rooms.flatMap(({ number }) => number ?? []) },
    commands: {
      'The hotel has 500 rooms and 20,000 past wake-up calls': addManyRooms,
      'A caller leaves a voicemail for the guest of room {room}': ({ read }) => leaveVoicemail(read('room')),
      'The guest of room {room} calls for help': ({ read }) => callForHelp(read('room')),
      'The wake-up call of room {room} rings': ({ read }) =>
        wakeups.ring(findRoom(read('room')).extension_uuid),
      'The guest of room {room} answers the wake-up call': ({ read }) =>
        wakeups.answer(findRoom(read('room')).extension_uuid),
    } satisfies ControlPageCommands,

    routes: defineRoutes({
      'GET /hotels/v1/pbxes/{pbx_uuid}': ({ person, parameter }) => {
        checkHotel(person, parameter('pbx_uuid'))
        return settings
      },
      'PATCH /hotels/v1/pbxes/{pbx_uuid}': ({ person, parameter, read }) => {
        checkHotel(person, parameter('pbx_uuid'))
        const time = read('reset_schedule')
        if (time !== null && !/^\d\d:\d\d:00$/.test(String(time))) {
          throw new HttpError(400, { message: 'There is no such time.' })
        }
        settings.reset_schedule = time === null ? null : String(time)
        return settings
      },
      'GET /hotels/v1/pbxes/{pbx_uuid}/rooms': ({ person, parameter, address }) => {
        checkHotel(person, parameter('pbx_uuid'))
        const wakeupCounts = wakeups.countByRoom()
        return listPage(
          rooms.map(room => toResponse(room, wakeupCounts)),
          address,
        )
      },
      'PATCH /hotels/v1/pbxes/{pbx_uuid}/rooms': ({ person, parameter, read }) => {
        checkHotel(person, parameter('pbx_uuid'))
        const status = readStatus(read('status'))
        for (const room of rooms) room.status = status
        return { updated: rooms.length }
      },
      'PATCH /hotels/v1/rooms/{extension_uuid}': ({ person, parameter, read }) => {
        checkHotel(person, String(HOTEL_PBX_ID))
        const room = rooms.find(({ extension_uuid }) => extension_uuid === parameter('extension_uuid'))
        if (!room) throw new HttpError(404, { message: 'Not found.' })
        room.status = readStatus(read('status'))
        // The guest has checked out.
        if (room.status === RoomStatus.Clean || room.status === RoomStatus.Inspected) {
          wakeups.cancelAll(room.extension_uuid)
          clearVoicemails(room.id)
        }
        return toResponse(room)
      },
      'GET /app/v1/call-history/emergency/': ({ person, address }) => {
        checkHotel(person, address.searchParams.get('pbx_id') ?? '')
        return emergencies.filter(({ call_time }) => Date.parse(call_time) > now() - 7 * DAY_MS)
      },
      'GET /app/v1/voicemails/hospitality/': ({ person, address }) => {
        checkHotel(person, address.searchParams.get('pbx_id') ?? '')
        return listPage(voicemails, address)
      },
      'POST /app/v1/voicemails/hospitality/clear/': ({ person, address }) => {
        checkHotel(person, address.searchParams.get('pbx_id') ?? '')
        return { cleared_count: clearVoicemails(Number(address.searchParams.get('room_id'))) }
      },
    }),
  }
}

function readStatus(status: unknown): RoomStatus {
  const known = Object.values(RoomStatus).find(value => value === status)
  if (known === undefined) throw new HttpError(400, { message: 'There is no such status.' })
  return known
}
