import { expect, it } from 'vitest'
import { formatApiError } from '@/core/http/api-error-details'
import '@/core/texts/app-i18n'
import { toLocalizedScheduleFailure, withLocalizedScheduleErrors } from './localize-schedule-error'

const reject = (data: object) => ({ ok: false, status: 400, problem: 'CLIENT_ERROR', data })
const ID = 'cccccccc-0000-4000-8000-000000000001'
const inUse = (switchboard_links?: object) => ({
  code: 'schedule_in_use_by_switchboard',
  legacy_admin_links: { switchboard_links },
})

it.each([
  [{ code: 'update_event_error', message: 'E_17' }, 'Failed to update schedule event'],
  [{ message: 'There are too many events.' }, 'There are too many events.'],
  [{ message: 'Failed to delete schedule 17: it is locked' }, 'Failed to delete schedule 17: it is locked'],
  [{ message: 'FAILED to delete schedule 17' }, ''],
  [{ message: `Failed to create schedule event ${ID}` }, ''],
  [{}, ''],
  [inUse(), /in use by a switchboard/],
  [inUse({ ' Main ': '/' }), /used in switchboard: Main\. /],
  [inUse({ A: '/', ' ': '/', B: '/' }), /used in switchboards: A, B\. /],
  [inUse({ A: '/', B: '/', C: '/', D: '/', E: '/' }), /switchboards: A, B, C, and 2 more\. /],
])('translates %j to %s', (body, expected) => {
  const text = formatApiError(toLocalizedScheduleFailure(reject(body)))
  if (typeof expected === 'string') expect(text).toBe(expected)
  else expect(text).toMatch(expected)
})

it.each([
  [{ status: 503, data: { message: 'Gateway' } }, { message: 'Not created' }],
  [{ data: { code: 'create_event_error', message: 'E_18' } }, { message: 'Failed to create schedule event' }],
  [{ data: { code: 'create_event_error', name: ['Taken.'] } }, { name: ['Taken.'] }],
])('gives a form a message for %j', async (response, data) => {
  const rejected = withLocalizedScheduleErrors(Promise.reject({ ...reject({}), ...response }), 'Not created')
  await expect(rejected).rejects.toMatchObject({ data })
})
