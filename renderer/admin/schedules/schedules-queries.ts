// Queries for schedules and their events. Changes are also reported to the telephone service.
import { queryOptions } from '@tanstack/react-query'
import { Mutex } from 'async-mutex'
import { isForbiddenOrNotFoundError } from '@/core/cache/failures'
import { createPollingInterval, queryClient, queryRetryDelay } from '@/core/cache/query-client'
import { toIanaTimeZone } from '@/core/formats/time-zones'
import { createRecordOnce } from '@/core/http/create-once'
import type { RequestOptions } from '@/core/http/transport'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { changeRecord, invalidateRecords } from '@/core/records/changes'
import { getSchedulesKeyPrefix } from '@/core/records/schedules'
import { fetchAllListPages } from '@/core/service/pagination'
import {
  createGatewayScheduleApi,
  type ScheduleEventFields,
  type ScheduleEventRecord,
  type ScheduleFields,
  type ScheduleRecord,
  type ScheduleState,
} from '@/core/service/schedules'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { getApiFamilies } from '@/core/session/use-api'

const PAGE_SIZE = 300
/** The polling interval. Offices open and close, and colleagues change the hours. */
export const SCHEDULE_POLL_INTERVAL_MS = 60_000
const MAX_ATTEMPTS = 3

let assetApi: ReturnType<typeof createGatewayScheduleApi> | undefined

export function schedulesAssetApi() {
  assetApi ??= createGatewayScheduleApi(getGatewayTransport())
  return assetApi
}

const getListQueryKey = (pbxId: number) => [...getSchedulesKeyPrefix(pbxId), 'list']

export function schedulesQuery(pbxId: number, pbxUuid: string) {
  return queryOptions({
    queryKey: getListQueryKey(pbxId),
    queryFn: ({ signal }) => fetchSchedules(pbxUuid, { signal }),
    refetchInterval: createPollingInterval(SCHEDULE_POLL_INTERVAL_MS),
    // A colleague may have closed an office since the last visit.
    refetchOnMount: 'always',
  })
}

function fetchSchedules(pbxUuid: string, options?: RequestOptions): Promise<ScheduleRecord[]> {
  return fetchAllListPages(async offset => {
    const query = { pbx_uuid: pbxUuid, limit: PAGE_SIZE, offset: offset || undefined }
    const page = unwrapResponse(await schedulesAssetApi().getSchedules(query, options))
    return { ...page, results: page.results.map(toReadableSchedule) }
  })
}

export function createSchedule(
  schedule: ScheduleFields & { pbx_uuid: string },
  { hasDefaultHours }: { hasDefaultHours: boolean },
): Promise<ScheduleRecord> {
  const api = schedulesAssetApi()
  return createRecordOnce({
    key: ['schedule', schedule],
    create: () =>
      changeRecord(
        'schedule',
        hasDefaultHours ? api.createScheduleWithHours(schedule) : api.createSchedule(schedule),
      ),
    findEqual: async () =>
      (await fetchSchedules(schedule.pbx_uuid)).filter(({ name }) => name === schedule.name),
  })
}

export function createScheduleEvent(
  scheduleId: string,
  event: ScheduleEventFields,
): Promise<ScheduleEventRecord> {
  return createRecordOnce({
    key: ['scheduleEvent', scheduleId, event],
    create: async () => unwrapResponse(await schedulesAssetApi().createScheduleEvent(scheduleId, event)),
    findEqual: async () =>
      (await fetchScheduleEvents(scheduleId)).filter(
        ({ summary, dtstart }) => summary === event.summary && toDigits(dtstart) === toDigits(event.dtstart),
      ),
  })
}

/** Returns only the digits, because the service may format a time with other separators. */
const toDigits = (time = '') => time.replace(/\D/g, '')

/** Removes a deleted schedule from the cached list, so that the focus can't move to its link. */
export function removeCachedSchedule(pbxId: number, { id }: ScheduleRecord): void {
  queryClient.setQueryData<ScheduleRecord[]>(getListQueryKey(pbxId), known =>
    known?.filter(schedule => schedule.id !== id),
  )
  void invalidateRecords('schedule')
}

/** Creates the query for a schedule by its UUID, or by the number that older links contain. */
export function scheduleQuery(pbxId: number, id: string) {
  return queryOptions({
    queryKey: [...getSchedulesKeyPrefix(pbxId), 'details', id],
    queryFn: async ({ signal }) => {
      const uuid = /^\d+$/.test(id)
        ? unwrapResponse(await getApiFamilies().schedules.getSchedule(id, { signal })).uuid
        : id
      return toReadableSchedule(unwrapResponse(await schedulesAssetApi().getSchedule(uuid, { signal })))
    },
    refetchInterval: createPollingInterval(SCHEDULE_POLL_INTERVAL_MS),
    refetchOnMount: 'always',
  })
}

export function scheduleEventsQuery(pbxId: number, scheduleId: string) {
  return queryOptions({
    queryKey: [...getSchedulesKeyPrefix(pbxId), 'events', scheduleId],
    queryFn: ({ signal }) => fetchScheduleEvents(scheduleId, { signal }),
  })
}

/** Fetches the current events, bypassing the query cache. */
export async function fetchScheduleEvents(
  scheduleId: string,
  options?: RequestOptions,
): Promise<ScheduleEventRecord[]> {
  return unwrapResponse(await schedulesAssetApi().getScheduleEvents(scheduleId, {}, options)).results.map(
    fillMissingFields,
  )
}

/** Replaces a missing name and an unknown time zone, which would make the page fail. */
function toReadableSchedule(schedule: ScheduleRecord): ScheduleRecord {
  return {
    ...schedule,
    name: schedule.name ?? `#${schedule.legacy_id}`,
    time_zone: toIanaTimeZone(schedule.time_zone) ?? 'Etc/UTC',
  }
}

/** Replaces missing texts, so that one incomplete event doesn't make the whole list fail. */
function fillMissingFields(event: ScheduleEventRecord): ScheduleEventRecord {
  return {
    ...event,
    summary: event.summary ?? '',
    fbtype: event.fbtype ?? '',
    switchboard_routing: event.switchboard_routing ?? '',
    time_zone: toIanaTimeZone(event.time_zone ?? '') ?? null,
  }
}

/** Creates the query for preset holidays. They are the same for every PBX and rarely change. */
export function holidayTemplatesQuery() {
  return queryOptions({
    queryKey: ['scheduleHolidays'],
    queryFn: async ({ signal }) =>
      unwrapResponse(await schedulesAssetApi().getScheduleHolidays({}, { signal })).results.map(holiday => ({
        ...holiday,
        summary: holiday.summary ?? '',
        dtstart: holiday.dtstart ?? '',
      })),
    staleTime: Number.POSITIVE_INFINITY,
  })
}

/** Runs changes one after the other, so that the last one is stored. */
const changeMutex = new Mutex()

/**
 * Runs a change and refetches the schedules. Resolves once they have loaded, or immediately if nothing has changed, and
 * rejects if `action` does. If the telephone service can't be informed, the change stays stored, but `isInForce` is
 * `false` because calls don't follow it yet.
 */
export async function runScheduleChange<Result>(
  { legacy_id }: Pick<ScheduleRecord, 'legacy_id'>,
  action: () => Promise<Result>,
  hasChanged: (result: Result) => boolean = () => true,
): Promise<{ result: Result; isInForce: boolean }> {
  let isChanged = false
  try {
    const result = await changeMutex.runExclusive(action)
    isChanged = hasChanged(result)
    return { result, isInForce: !isChanged || (await notifyTelephoneService(legacy_id)) }
  } finally {
    // The service may have stored a failed change, or a part of it. The page then shows hours that calls must follow.
    if (!isChanged) void notifyTelephoneService(legacy_id)
    const refetches = invalidateRecords('schedule')
    // Refetches may take long during an outage. A failed change must be reported before that.
    if (isChanged) await refetches
  }
}

/** Makes the telephone service evaluate the schedule again. Resolves to whether it has received the request. */
async function notifyTelephoneService(legacyId: number): Promise<boolean> {
  for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
    try {
      unwrapResponse(await schedulesAssetApi().invalidateScheduleCache(legacyId))
      return true
    } catch (failure) {
      if (isForbiddenOrNotFoundError(failure)) return false
      if (attempt < MAX_ATTEMPTS - 1) {
        await new Promise(resolve => setTimeout(resolve, queryRetryDelay(attempt, failure)))
      }
    }
  }
  return false
}

export function readScheduleState({ switchboard_status, status }: ScheduleRecord): ScheduleState | undefined {
  const known = typeof switchboard_status === 'object' ? switchboard_status?.state : switchboard_status
  return known ?? status ?? undefined
}
