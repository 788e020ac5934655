// Determines the state of a schedule: an active closure overrides the weekly hours.
import { RRuleTemporal } from 'rrule-temporal'
import { Temporal } from 'temporal-polyfill'
import type { ScheduleState } from '@/core/service/schedules'
import type { StoredEvent } from './initial-schedules'

export function getScheduleState(
  events: readonly StoredEvent[],
  timeZone: string,
  now: number,
): ScheduleState {
  const isNow = (event: StoredEvent) => isInEffect(event, event.time_zone || timeZone, now)
  const closure = events.find(event => event.fbtype !== 'FREE' && isNow(event))
  if (closure) return closure.switchboard_routing === 'HOLIDAY' ? 'HOLIDAY' : 'CLOSED'
  return events.some(event => event.fbtype === 'FREE' && isNow(event)) ? 'OPEN' : 'CLOSED'
}

function isInEffect(event: StoredEvent, timeZone: string, now: number): boolean {
  const read = (text: string) =>
    Temporal.PlainDateTime.from(
      text.replace(/^(\d{4})(\d{2})(\d{2})T(\d{2})(\d{2})(\d{2})$/, '$1-$2-$3T$4:$5:$6'),
    ).toZonedDateTime(timeZone)
  const start = read(event.dtstart)
  const length = event.duration
    ? Temporal.Duration.from(event.duration)
    : start.until(read(event.dtend ?? event.dtstart))
  const moment = Temporal.Instant.fromEpochMilliseconds(now).toZonedDateTimeISO(timeZone)
  const excluded = (event.exdate ?? '').split(',').filter(Boolean).map(read)
  const covers = (time: Temporal.ZonedDateTime) =>
    time.epochMilliseconds <= now &&
    now < time.toPlainDateTime().add(length).toZonedDateTime(timeZone).epochMilliseconds &&
    !excluded.some(other => other.equals(time))
  if ([event.dtstart, ...(event.rdate ?? '').split(',').filter(Boolean)].some(text => covers(read(text))))
    return true
  if (!event.rrule) return false
  const rule = new RRuleTemporal({ rruleString: `RRULE:${event.rrule}`, dtstart: start, temporal: Temporal })
  const latest = rule.previous(moment, true)
  return latest !== null && latest !== undefined && covers(latest)
}
