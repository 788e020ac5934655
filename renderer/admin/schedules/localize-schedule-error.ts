// Translates the errors of the schedule service, which explains most of them only by a code.
import { formatApiError, readApiErrorDetails } from '@/core/http/api-error-details'
import type { FailedApiResponse } from '@/core/http/api-response'
import { isFailedApiResponse } from '@/core/http/unwrap-response'
import { appI18n } from '@/core/texts/app-i18n'

const MAX_NAMES = 3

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

/** Matches messages that only repeat that the request failed, and for which ID. */
const MESSAGE_WITHOUT_REASON =
  /^failed to \w+ schedules?( events?| holidays)?( (\d+|[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}))*\.?$/i

/** Replaces an error code by a message for users, and a message that gives no reason by an empty one. */
export function toLocalizedScheduleFailure(failure: unknown): unknown {
  const body: { code?: unknown; legacy_admin_links?: { switchboard_links?: unknown } } = Object(
    isFailedApiResponse(failure) ? failure.data : undefined,
  )
  if (body.code === 'schedule_in_use_by_switchboard') {
    return createFailure(formatSwitchboards(body.legacy_admin_links?.switchboard_links))
  }
  const details = readApiErrorDetails(failure)
  if (details.messages.some(({ field }) => field)) return failure
  const known = Object.entries(KNOWN_CODES).find(([code]) => code === body.code)
  if (known) return createFailure(appI18n.t(`schedule.queryError.${known[1]}`))
  return MESSAGE_WITHOUT_REASON.test(formatApiError(failure)) ? createFailure('') : failure
}

/** Resolves like `change`, or rejects with a failure for a form. `otherwise` replaces a message without a reason. */
export async function withLocalizedScheduleErrors<Result>(
  change: Promise<Result>,
  otherwise: string,
): Promise<Result> {
  try {
    return await change
  } catch (failure) {
    const translated = toLocalizedScheduleFailure(failure)
    throw readApiErrorDetails(translated).messages.length > 0 ? translated : createFailure(otherwise)
  }
}

function createFailure(message: string): FailedApiResponse {
  return { ok: false, status: 0, problem: 'UNKNOWN_ERROR', data: { message } }
}

/** Explains which switchboards still use a schedule. */
function formatSwitchboards(links: unknown): string {
  const names = Object.keys(Object(links))
    .map(name => name.trim())
    .filter(Boolean)
  if (names.length === 0) return appI18n.t('schedule.common.deleteError.inUseGeneric')
  const visibleNames = names.slice(0, MAX_NAMES).join(', ')
  const remaining = names.length - MAX_NAMES
  const switchboardNames =
    remaining > 0
      ? appI18n.t('schedule.common.deleteError.listWithMore', { visibleNames, remaining })
      : visibleNames
  return appI18n.t(`schedule.common.deleteError.${names.length === 1 ? 'inUseSingle' : 'inUseMultiple'}`, {
    switchboardNames,
  })
}
