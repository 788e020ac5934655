import type { ApiTransport, RequestOptions } from '../http/transport'
import { createOperations } from './route'

interface ScheduleQuery {
  pbx_id?: number | undefined
  limit?: number | undefined
}

export interface ScheduleRoutes {
  'GET /app/v1/schedules/': { query: ScheduleQuery }
  'POST /app/v1/schedules/': { body: object }
  'GET /app/v1/schedules/{id}/': unknown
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

export function createSchedules(transport: ApiTransport) {
  const { call, find, send } = createOperations<ScheduleRoutes>(transport)
  return {
    getSchedules: ({ pbx_id, limit = 300 }: ScheduleQuery, options?: RequestOptions) =>
      find('GET /app/v1/schedules/')({ pbx_id, limit }, options),
    getSchedule: call('GET /app/v1/schedules/{id}/'),
    createSchedule: send('POST /app/v1/schedules/'),
    updateSchedule: send('PUT /app/v1/schedules/{id}/'),
    patchSchedule: send('PATCH /app/v1/schedules/{id}/'),
    deleteSchedule: call('DELETE /app/v1/schedules/{id}/'),
    invalidateCache: call('PUT /app/v1/schedules/{id}/invalidate-cache/'),
    listEvents: call('GET /app/v1/schedules/{id}/events/'),
    getEvent: call('GET /app/v1/schedules/{id}/events/{eventId}/'),
    createEvent: send('POST /app/v1/schedules/{id}/events/'),
    updateEvent: send('PUT /app/v1/schedules/{id}/events/{eventId}/'),
    patchEvent: send('PATCH /app/v1/schedules/{id}/events/{eventId}/'),
    deleteEvent: call('DELETE /app/v1/schedules/{id}/events/{eventId}/'),
    getHolidays: call('GET /schedule_holidays/'),
  }
}
