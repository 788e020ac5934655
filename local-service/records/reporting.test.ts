import { afterAll, beforeAll, expect, it } from 'vitest'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'

let service: LocalService
beforeAll(async () => {
  service = await startLocalService()
})
afterAll(() => service.stop())

const WEEK_MS = 7 * 24 * 60 * 60_000

async function read(report: string, query: object, username = 'anna') {
  const range = { start: new Date(Date.now() - WEEK_MS).toISOString(), end: new Date().toISOString() }
  const search = new URLSearchParams({ ...range, pbx: '7', ...query })
  const response = await sendRequestAs(service, username, 'GET', `/app/v1/reporting/${report}/?${search}`)
  return response.segments ?? response
}

type Segment = { counts: Record<string, number> }
const sum = (segments: Segment[], ...names: string[]) =>
  segments.reduce(
    (total, { counts }) => total + names.reduce((part, name) => part + (counts[name] ?? 0), 0),
    0,
  )

it('counts the same calls in each report, and rejects users of other PBXs', async () => {
  const hours = await read('answer-rate', { group_by: 'hour' })
  const total = sum(hours, 'answered', 'rejected')
  expect(total).toBeGreaterThan(500)
  const numbers = await read('answer-rate', { group_by: 'phone_number' })
  expect(sum(numbers, 'answered', 'rejected')).toBe(total)
  expect(sum(await read('number-comparison', {}), 'calls')).toBe(total)
  const inbound = sum(await read('extension-comparison', { direction: 'inbound' }), 'calls')
  const outbound = sum(await read('extension-comparison', { direction: 'outbound' }), 'calls')
  expect(sum(await read('extension-comparison', {}), 'calls')).toBe(inbound + outbound)
  expect(await read('answer-rate', {}, 'otto')).toBe(404)
})

it('contains each hour of a year for the largest PBX', async () => {
  const start = new Date(Date.now() - 365 * 24 * 60 * 60_000).toISOString()
  const hours = await read('answer-rate', { pbx: '10', start, group_by: 'hour' }, 'grace')
  expect(hours.length).toBeGreaterThanOrEqual(365 * 24)
})
