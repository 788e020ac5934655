// Why the service would not do something to a schedule, in words.
import type { TFunction } from 'i18next'
import type { ApiFailure } from '@/core/http/api-response'
import { joinMessages, readRefusal } from '@/core/http/refusal'
import { isApiFailure } from '@/core/http/take-answer'

const MOST_NAMES = 3

const KNOWN_CODES = {
  fetch_schedules_error: 'fetchSchedules',
  fetch_error: 'fetchSchedules',
  fetch_schedule_error: 'fetchSchedule',
  fetch_events_error: 'fetchEvents',
  fetch_holidays_error: 'fetchHolidays',
  create_schedule_error: 'createSchedule',
  create_error: 'createSchedule',
  update_schedule_error: 'updateSchedule',
  update_error: 'updateSchedule',
  create_event_error: 'createEvent',
  update_event_error: 'updateEvent',
  delete_event_error: 'deleteEvent',
  delete_error: 'deleteEvent',
} as const

/** What says no more than that it failed, and for which id. */
const SAYS_NOTHING =
  /^failed to \w+ schedules?( events?| holidays)?( (\d+|[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}))*\.?$/i

export function describeFailure(failure: unknown, fallback: string, t: TFunction): string {
  const { code }: { code?: unknown } = Object(isApiFailure(failure) ? failure.data : undefined)
  const known = Object.entries(KNOWN_CODES).find(([name]) => name === code)
  if (known) return t(`schedule.queryError.${known[1]}`)
  const reason = joinMessages(readRefusal(failure))
  return reason && !SAYS_NOTHING.test(reason) ? reason : fallback
}

/**
 * For a form, which shows what the service says and nothing where that says nothing: an outage, say. Words about a
 * field stay as they are.
 */
export async function refuseInWords<Answer>(
  change: Promise<Answer>,
  fallback: string,
  t: TFunction,
): Promise<Answer> {
  try {
    return await change
  } catch (failure) {
    if (readRefusal(failure).messages.some(({ field }) => field)) throw failure
    const data = { message: describeFailure(failure, fallback, t) }
    throw { ok: false, status: 0, problem: 'UNKNOWN_ERROR', data } satisfies ApiFailure
  }
}

/** Says which switchboards use it, where that is why. */
export function getScheduleDeleteErrorMessage(failure: unknown, fallback: string, t: TFunction): string {
  const body: { code?: unknown; legacy_admin_links?: { switchboard_links?: unknown } } = Object(
    isApiFailure(failure) ? failure.data : undefined,
  )
  if (body.code !== 'schedule_in_use_by_switchboard') {
    const reason = joinMessages(readRefusal(failure))
    return reason && !SAYS_NOTHING.test(reason) ? reason : fallback
  }
  const names = Object.keys(Object(body.legacy_admin_links?.switchboard_links))
    .map(name => name.trim())
    .filter(Boolean)
  if (names.length === 0) return t('schedule.common.deleteError.inUseGeneric')
  const visibleNames = names.slice(0, MOST_NAMES).join(', ')
  const remaining = names.length - MOST_NAMES
  const switchboardNames =
    remaining > 0 ? t('schedule.common.deleteError.listWithMore', { visibleNames, remaining }) : visibleNames
  return t(`schedule.common.deleteError.${names.length === 1 ? 'inUseSingle' : 'inUseMultiple'}`, {
    switchboardNames,
  })
}
