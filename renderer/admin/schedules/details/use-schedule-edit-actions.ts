// Requests that change one schedule. Each shows a toast with its result, unless a form shows the error.
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showErrorToast, showSuccessToast, showWarningToast } from '@/core/announcements/toasts'
import { isNotFoundError } from '@/core/cache/failures'
import type { ApiResponse } from '@/core/http/api-response'
import { UnknownOutcomeError } from '@/core/http/create-once'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { ScheduleEventFields, ScheduleEventRecord, ScheduleRecord } from '@/core/service/schedules'
import {
  buildOpeningHoursChange,
  buildOpeningHoursDeletion,
  buildWeeklyHoursEvent,
  type OpeningHoursTimes,
} from '../events/opening-hours-changes'
import { moveRecurrenceEnd } from '../events/recurrence'
import { isOpeningHoursEvent, type OpeningHoursSlot } from '../events/schedule-event'
import { toLocalizedScheduleFailure, withLocalizedScheduleErrors } from '../localize-schedule-error'
import type { ScheduleFormValues } from '../schedule-dialog'
import {
  createScheduleEvent,
  fetchScheduleEvents,
  runScheduleChange,
  schedulesAssetApi,
} from '../schedules-queries'

type ToastKeys =
  | ['weeklyHoursCreated', 'createWeeklyHoursFailedTitle']
  | ['weeklyHoursUpdated', 'updateWeeklyHoursFailedTitle']
  | ['eventDeleted', 'deleteEventFailedTitle']

export function useScheduleEditActions(schedule: ScheduleRecord) {
  const { t } = useTranslation()
  const { id, time_zone: timeZone } = schedule
  const api = schedulesAssetApi()
  const change = async <Result>(
    action: () => Promise<Result>,
    hasChanged?: (result: Result) => boolean,
  ): Promise<Result> => {
    const { result, isInForce } = await runScheduleChange(schedule, action, hasChanged)
    if (!isInForce) {
      showWarningToast({
        message: t('schedule.detail.toast.notInForceTitle'),
        description: t('schedule.detail.toast.notInForceDescription'),
      })
    }
    return result
  }
  const send = <Result>(request: () => Promise<ApiResponse<Result>>) =>
    change(async () => unwrapResponse(await request()))
  /** Sends the requests one after the other. Resolves to the failures. */
  const sendAll = (requests: (() => Promise<unknown>)[]): Promise<unknown[]> => {
    const action = async () => {
      const failures: unknown[] = []
      for (const request of requests) {
        const previous = failures.at(-1)
        // Without a connection, each remaining request would fail only after its own timeout.
        if (previous instanceof UnknownOutcomeError) failures.push(previous)
        else await request().catch((failure: unknown) => failures.push(failure))
      }
      return failures
    }
    return change(action, failures => failures.length < requests.length)
  }

  const showResultToast = async (
    action: Promise<unknown>,
    [successKey, failureKey]: ToastKeys,
  ): Promise<boolean> => {
    try {
      await action
      showSuccessToast({ message: t(`schedule.detail.toast.${successKey}`) })
      return true
    } catch (failure) {
      showApiErrorToast(toLocalizedScheduleFailure(failure), {
        title: t(`schedule.detail.toast.${failureKey}`),
        defaultDescription: t('schedule.detail.toast.genericError'),
      })
      return false
    }
  }
  const deleteAll = async (requests: (() => Promise<unknown>)[]) => {
    const failures = await sendAll(requests)
    const failure = failures.find(each => !isNotFoundError(each))
    if (failure) throw failure
  }
  const deleteEvent = async (eventId: string) => unwrapResponse(await api.deleteScheduleEvent(id, eventId))
  const deleteHoursOfWeekday = async (slot: OpeningHoursSlot) => {
    const { eventId, changes } =
      buildOpeningHoursDeletion(await fetchScheduleEvents(id), slot, timeZone) ?? {}
    if (eventId && changes) unwrapResponse(await api.patchScheduleEvent(id, eventId, changes))
    else if (eventId) await deleteEvent(eventId)
  }

  return {
    createHours: (times: OpeningHoursTimes) =>
      showResultToast(
        change(() => createScheduleEvent(id, buildWeeklyHoursEvent(times, timeZone))),
        ['weeklyHoursCreated', 'createWeeklyHoursFailedTitle'],
      ),
    changeHours: (shown: OpeningHoursSlot, selected: OpeningHoursTimes) =>
      showResultToast(
        send(async () => {
          const change = buildOpeningHoursChange(await fetchScheduleEvents(id), shown, selected, timeZone)
          if (!change) throw new Error('The opening hours no longer exist.')
          if (change.created) await createScheduleEvent(id, change.created)
          return api.patchScheduleEvent(id, change.eventId, change.changes)
        }),
        ['weeklyHoursUpdated', 'updateWeeklyHoursFailedTitle'],
      ),
    deleteHours: (slots: readonly OpeningHoursSlot[]) =>
      showResultToast(deleteAll(slots.map(slot => () => deleteHoursOfWeekday(slot))), [
        'eventDeleted',
        'deleteEventFailedTitle',
      ]),
    deleteOverride: (eventId: string) =>
      showResultToast(deleteAll([() => deleteEvent(eventId)]), ['eventDeleted', 'deleteEventFailedTitle']),

    saveOverride: async (event: ScheduleEventFields, eventId: string | undefined) => {
      await withLocalizedScheduleErrors(
        eventId
          ? send(() => api.patchScheduleEvent(id, eventId, event))
          : change(() => createScheduleEvent(id, event)),
        t(`schedule.detail.toast.${eventId ? 'updateOverrideFailedTitle' : 'createOverrideFailedTitle'}`),
      )
      showSuccessToast({
        message: t(`schedule.detail.toast.${eventId ? 'overrideUpdated' : 'overrideCreated'}`),
      })
    },
    addHolidays: async (holidays: ScheduleEventFields[]) => {
      const failures = await sendAll(holidays.map(holiday => () => createScheduleEvent(id, holiday)))
      const errorCount = failures.length
      const successCount = holidays.length - errorCount
      if (errorCount === 0) {
        const count = successCount
        showSuccessToast({ message: t('schedule.detail.toast.holidaysAddedSuccess', { count }) })
      } else if (successCount > 0) {
        const counts = { successCount, errorCount }
        showWarningToast({ message: t('schedule.detail.toast.holidaysAddedWithFailures', counts) })
      } else
        showApiErrorToast(toLocalizedScheduleFailure(failures[0]), {
          title: t('schedule.detail.toast.holidaysAddFailed', { count: errorCount }),
        })
    },
    /** In a new time zone, opening hours keep their local times. So do closures if `movesOverrides` is set. */
    saveSchedule: async ({ movesOverrides }: ScheduleFormValues, changes: Partial<ScheduleFormValues>) => {
      const { name, description, timeZone: zone } = changes
      const errorTitle = t('schedule.detail.toast.updateScheduleFailedTitle')
      // A colleague may have added events since the page loaded them.
      const events = zone ? await withLocalizedScheduleErrors(fetchScheduleEvents(id), errorTitle) : []
      // Only changed fields are sent, because a colleague may have changed the others.
      const fields = {
        ...(name !== undefined && { name: name.trim() }),
        ...(description !== undefined && { description: description.trim() }),
        ...(zone && { time_zone: zone }),
      }
      const saved = await withLocalizedScheduleErrors(
        send(() => api.patchSchedule(id, fields)),
        errorTitle,
      )
      showSuccessToast({ message: t('schedule.detail.toast.scheduleUpdated') })
      if (!zone) return saved
      const movedEvents = events.filter(event => isOpeningHoursEvent(event) || movesOverrides)
      // Events that stay in the old time zone must store it from now on.
      const fixedEvents = events.filter(event => !movedEvents.includes(event) && !event.time_zone)
      const createMoveRequest = (event: ScheduleEventRecord, time_zone: string) => async () => {
        const { rrule } = event
        const movedRule = rrule && moveRecurrenceEnd(rrule, event.time_zone || timeZone, time_zone)
        const fields = { time_zone, ...(movedRule !== rrule && { rrule: movedRule }) }
        unwrapResponse(await api.patchScheduleEvent(id, event.id, fields))
      }
      const failures = await sendAll([
        ...movedEvents.map(event => createMoveRequest(event, zone)),
        ...fixedEvents.map(event => createMoveRequest(event, timeZone)),
      ])
      if (failures.length > 0) {
        const message = t('schedule.detail.toast.failedTitle')
        showErrorToast({ message, description: t('schedule.detail.toast.genericError') })
      } else if (movedEvents.length > 0) {
        showSuccessToast({
          message: t('schedule.detail.toast.eventsUpdatedTitle'),
          description: t('schedule.detail.toast.eventsUpdatedDescription', { count: movedEvents.length }),
        })
      }
      return saved
    },
  }
}
