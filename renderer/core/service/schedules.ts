/*
 * Builds two sets of schedule calls from maps that tie each route to its query, body and response
 * types. The gateway set, under `/assets/v1`, checks ids with `getIdError` before anything is sent
 * and passes event bodies through `replaceNullRules`. The older set, under `/app/v1`, does
 * neither. A gateway schedule has both kinds of id: its UUID goes into the gateway paths, except
 * for cache invalidation, which needs `legacy_id`.
 */
import type { ApiTransport, RequestOptions } from '../http/transport'
import type { Page } from './pagination'
import { createRequestBuilders, type Id } from './route'

interface ScheduleQuery {
  pbx_id?: number | undefined
  limit?: number | undefined
  offset?: number | undefined
}

/** A schedule in responses of the older API, which uses numeric ids. */
interface NumberedSchedule {
  id: number
  uuid: string
  name: string
}

export type ScheduleState = 'OPEN' | 'CLOSED' | 'HOLIDAY'

/** The opening hours of an office. */
export interface ScheduleRecord {
  /**
   * A UUID, which `getIdError` demands for `{id}` in the gateway routes.
   */
  id: string
  /** The id of the schedule in switchboards and in the older API. */
  legacy_id: number
  name: string
  description?: string | null
  /** An IANA id. */
  time_zone: string
  /**
   * Arrives as a bare state, as an object around it, or not at all, so unwrap it before comparing.
   */
  switchboard_status?: { state: ScheduleState } | ScheduleState | null
  status?: ScheduleState | null
  updated_at?: string | null
}

/** An iCalendar event. Times are local to its time zone, such as `20270301T090000`. */
interface Recurrence {
  summary: string
  dtstart: string
  dtend?: string | null
  /** An ISO 8601 duration, such as `PT8H30M`. */
  duration?: string | null
  /**
   * To remove a rule, pass null to the event methods of the gateway API, which send it as empty
   * text.
   */
  rrule?: string | null
  /** Dates separated by commas, like `exdate`. */
  rdate?: string | null
  exdate?: string | null
}

export interface ScheduleEventRecord extends Recurrence {
  id: string
  schedule_id: string
  /** `FREE` for weekly hours, `BUSY` for a preset holiday, `BUSY-UNAVAILABLE` for any other closure. */
  fbtype: string
  switchboard_routing: string
  ui_component?: string | null
  /** Differs from the time zone of the schedule if the event wasn't updated when that changed. */
  time_zone?: string | null
}

/**
 * The ids are left out because they belong in the path. One type serves POST, PUT and PATCH, so
 * the compiler doesn't insist on a summary or a start even for a new event.
 */
export type ScheduleEventFields = Partial<Omit<ScheduleEventRecord, 'id' | 'schedule_id'>>

/**
 * Has no id or time zone. Its fields all exist in `ScheduleEventFields`, so a template can be
 * passed on as the body of a new event.
 */
export interface HolidayTemplate extends Recurrence {
  switchboard_routing?: string
}

/**
 * The description must be text here, although a record may have null or none. Convert it when
 * copying from a `ScheduleRecord`.
 */
export interface ScheduleFields {
  name: string
  description: string
  time_zone: string
}

export interface GatewayScheduleRoutes {
  'GET /assets/v1/schedules': {
    /**
     * The caller must choose a limit, whereas `getSchedules` of the older API falls back to 300.
     */
    query: { pbx_uuid: string; limit: number; offset?: number | undefined }
    response: Page<ScheduleRecord>
  }
  'POST /assets/v1/schedules': { body: ScheduleFields & { pbx_uuid: string }; response: ScheduleRecord }
  'GET /assets/v1/schedules/{id}': { response: ScheduleRecord }
  'PUT /assets/v1/schedules/{id}': { body: ScheduleFields; response: ScheduleRecord }
  'PATCH /assets/v1/schedules/{id}': { body: Partial<ScheduleFields>; response: ScheduleRecord }
  'DELETE /assets/v1/schedules/{id}': unknown
  /** Makes the telephone service reload the schedule after a change. */
  'PUT /assets/v1/schedules/{legacyId}/invalidate-cache': unknown
  'GET /assets/v1/schedules/{id}/events': { response: ScheduleEventRecord[] }
  'POST /assets/v1/schedules/{id}/events': { body: ScheduleEventFields; response: ScheduleEventRecord }
  'GET /assets/v1/schedules/{id}/events/{eventId}': { response: ScheduleEventRecord }
  'PUT /assets/v1/schedules/{id}/events/{eventId}': {
    body: ScheduleEventFields
    response: ScheduleEventRecord
  }
  'PATCH /assets/v1/schedules/{id}/events/{eventId}': {
    body: ScheduleEventFields
    response: ScheduleEventRecord
  }
  'DELETE /assets/v1/schedules/{id}/events/{eventId}': unknown
  'GET /assets/v1/schedule-holidays': { response: HolidayTemplate[] }
}

/**
 * The builders call `getIdError` with the name of a placeholder and the id meant for it. If it
 * returns a message, the call resolves to a failure with status 404 and that message instead of
 * throwing.
 */
export function createGatewayScheduleApi(transport: ApiTransport) {
  const { call, list, remove, save, send } = createRequestBuilders<GatewayScheduleRoutes>(
    transport,
    getIdError,
  )
  // A second set of builders over a copy of the transport, so that the extra query parameter
  // affects only `createScheduleWithHours`. It needs no id check because its route has no
  // placeholders.
  const withHours = createRequestBuilders<GatewayScheduleRoutes>({
    ...transport,
    // Turns `/assets/v1/schedules` into `/assets/v1/schedules?default_weekly_hours=1`. This works
    // only for paths that have no query yet.
    post: (path, ...rest) => transport.post(`${path}?default_weekly_hours=1`, ...rest),
  })
  return {
    getSchedules: list('GET /assets/v1/schedules'),
    getSchedule: call('GET /assets/v1/schedules/{id}'),
    createSchedule: send('POST /assets/v1/schedules'),
    /** Creates a schedule that is open from nine to five on working days. */
    createScheduleWithHours: withHours.send('POST /assets/v1/schedules'),
    updateSchedule: save('PUT /assets/v1/schedules/{id}'),
    patchSchedule: save('PATCH /assets/v1/schedules/{id}'),
    deleteSchedule: remove('DELETE /assets/v1/schedules/{id}'),
    invalidateScheduleCache: call('PUT /assets/v1/schedules/{legacyId}/invalidate-cache'),
    getScheduleEvents: list('GET /assets/v1/schedules/{id}/events'),
    getScheduleEvent: call('GET /assets/v1/schedules/{id}/events/{eventId}'),
    createScheduleEvent: (id: Id, event: ScheduleEventFields) =>
      send('POST /assets/v1/schedules/{id}/events')(id, replaceNullRules(event)),
    // The order of the ids follows the route: schedule, then event. Both are of type `Id` and both
    // are UUIDs, so neither the compiler nor `getIdError` notices if they are swapped.
    updateScheduleEvent: (id: Id, eventId: Id, event: ScheduleEventFields) =>
      save('PUT /assets/v1/schedules/{id}/events/{eventId}')(id, eventId, replaceNullRules(event)),
    patchScheduleEvent: (id: Id, eventId: Id, event: ScheduleEventFields) =>
      save('PATCH /assets/v1/schedules/{id}/events/{eventId}')(id, eventId, replaceNullRules(event)),
    deleteScheduleEvent: remove('DELETE /assets/v1/schedules/{id}/events/{eventId}'),
    getScheduleHolidays: list('GET /assets/v1/schedule-holidays'),
  }
}

/**
 * Accepts 8-4-4-4-12 hexadecimal digits in either case. The version digit isn't checked, and the
 * anchors refuse surrounding text.
 */
const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i

/**
 * Returns undefined for a valid id. `name` is the placeholder in the route, so renaming
 * `{legacyId}` or `{eventId}` there must be matched here.
 */
function getIdError(name: string, id: Id): string | undefined {
  if (name === 'legacyId') {
    // Tests the text of the id, so 17 and '17' pass, while 0, '017' and 1.5 fail. The second check
    // refuses values above 2^53 - 1, which a number can't hold exactly: '9007199254740993' would
    // become 9007199254740992.
    const isNumber = /^[1-9]\d*$/.test(String(id)) && Number.isSafeInteger(Number(id))
    return isNumber ? undefined : 'Schedule must use a positive Vantri integer ID'
  }
  if (UUID.test(String(id))) return undefined
  return `${name === 'eventId' ? 'Schedule Event' : 'Schedule'} must use an Asset UUID`
}

/** Replaces null with an empty text in recurrence rules. The service ignores null, but removes a rule that is empty. */
function replaceNullRules(event: ScheduleEventFields): ScheduleEventFields {
  const rules = ['rrule', 'rdate', 'exdate'] as const
  // The replacements come last so that they win over the nulls copied from `event`, which itself
  // stays unchanged. Only null counts: `{ rrule: null, rdate: undefined }` yields `rrule: ''` and
  // leaves `rdate` undefined, so a patch doesn't clear rules that the caller didn't mention.
  return {
    ...event,
    ...Object.fromEntries(rules.filter(rule => event[rule] === null).map(rule => [rule, ''])),
  }
}

/**
 * Exported because the switchboard API merges these routes into its own map. Responses typed
 * `unknown` must be narrowed by the caller.
 */
export interface LegacyScheduleRoutes {
  'GET /app/v1/schedules/': { query: ScheduleQuery; response: Page<NumberedSchedule> }
  'POST /app/v1/schedules/': { body: object }
  'GET /app/v1/schedules/{id}/': { response: NumberedSchedule }
  'PUT /app/v1/schedules/{id}/': { body: object }
  'PATCH /app/v1/schedules/{id}/': { body: object }
  'DELETE /app/v1/schedules/{id}/': unknown
  'PUT /app/v1/schedules/{id}/invalidate-cache/': unknown
  'GET /app/v1/schedules/{id}/events/': unknown
  'POST /app/v1/schedules/{id}/events/': { body: object }
  'GET /app/v1/schedules/{id}/events/{eventId}/': unknown
  'PUT /app/v1/schedules/{id}/events/{eventId}/': { body: object }
  'PATCH /app/v1/schedules/{id}/events/{eventId}/': { body: object }
  'DELETE /app/v1/schedules/{id}/events/{eventId}/': unknown
  'GET /schedule_holidays/': unknown
}

/**
 * Passes no id check to the builders, so the rules of `getIdError` don't apply to these ids.
 */
export function createLegacyScheduleApi(transport: ApiTransport) {
  const { call, list, remove, save, send } = createRequestBuilders<LegacyScheduleRoutes>(transport)
  return {
    // The default also replaces an explicit `limit: undefined`. The query object itself is
    // required, even if it is empty, because it is destructured.
    getSchedules: ({ pbx_id, limit = 300, offset }: ScheduleQuery, options?: RequestOptions) =>
      list('GET /app/v1/schedules/')({ pbx_id, limit, offset }, options),
    getSchedule: call('GET /app/v1/schedules/{id}/'),
    createSchedule: send('POST /app/v1/schedules/'),
    updateSchedule: save('PUT /app/v1/schedules/{id}/'),
    patchSchedule: save('PATCH /app/v1/schedules/{id}/'),
    deleteSchedule: remove('DELETE /app/v1/schedules/{id}/'),
    invalidateCache: call('PUT /app/v1/schedules/{id}/invalidate-cache/'),
    listEvents: call('GET /app/v1/schedules/{id}/events/'),
    getEvent: call('GET /app/v1/schedules/{id}/events/{eventId}/'),
    createEvent: send('POST /app/v1/schedules/{id}/events/'),
    updateEvent: save('PUT /app/v1/schedules/{id}/events/{eventId}/'),
    patchEvent: save('PATCH /app/v1/schedules/{id}/events/{eventId}/'),
    deleteEvent: remove('DELETE /app/v1/schedules/{id}/events/{eventId}/'),
    getHolidays: call('GET /schedule_holidays/'),
  }
}
