import { expect, it } from 'vitest'
import { appI18n } from '@/core/texts/app-i18n'
import { describeFailure, getScheduleDeleteErrorMessage, refuseInWords } from './refusals'

const refuse = (data: object) => ({ ok: false, status: 400, problem: 'CLIENT_ERROR', data })
const ID = 'cccccccc-0000-4000-8000-000000000001'

it.each([
  [{ code: 'update_event_error', message: 'E_17' }, 'Failed to update schedule event'],
  [{ message: 'There are too many events.' }, 'There are too many events.'],
  [{ message: `Failed to create schedule event ${ID}` }, 'An error occurred'],
  [{}, 'An error occurred'],
])('tells of %j: %s', (body, expected) => {
  expect(describeFailure(refuse(body), 'An error occurred', appI18n.t)).toBe(expected)
})

it.each([
  [{ status: 503, data: { message: 'Gateway' } }, { message: 'Not created' }],
  [{ data: { code: 'create_event_error', message: 'E_18' } }, { message: 'Failed to create schedule event' }],
  [{ data: { name: ['Taken.'] } }, { name: ['Taken.'] }],
])('gives a form words for %j', async (answer, data) => {
  const refused = refuseInWords(Promise.reject({ ...refuse({}), ...answer }), 'Not created', appI18n.t)
  await expect(refused).rejects.toMatchObject({ data })
})

it.each([
  ['no switchboard', {}, /in use by a switchboard/],
  ['one', { ' Main ': '/' }, /used in switchboard: Main\. /],
  ['two', { A: '/', ' ': '/', B: '/' }, /used in switchboards: A, B\. /],
  ['five', { A: '/', B: '/', C: '/', D: '/', E: '/' }, /switchboards: A, B, C, and 2 more\. /],
])('says that a schedule stays because of %s', (_count, switchboard_links, expected) => {
  const failure = refuse({
    code: 'schedule_in_use_by_switchboard',
    legacy_admin_links: { switchboard_links },
  })
  expect(getScheduleDeleteErrorMessage(failure, 'Failed', appI18n.t)).toMatch(expected)
})

it.each([
  ['FAILED to delete schedule 17', 'Failed'],
  [`Failed to delete schedule ${ID}`, 'Failed'],
  ['Failed to delete schedule 17: it is locked', 'Failed to delete schedule 17: it is locked'],
])('shows %s to nobody unless it gives a reason', (message, expected) => {
  expect(getScheduleDeleteErrorMessage(refuse({ message }), 'Failed', appI18n.t)).toBe(expected)
})
