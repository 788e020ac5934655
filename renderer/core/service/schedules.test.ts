/*
 * Runs the gateway calls against one mock that serves as all five transport methods, so every
 * request lands in a single list. Ids of the wrong form come first and must leave that list empty.
 * Three valid calls follow, and their paths and bodies are compared in order. The mock isn't reset
 * in between, so the two halves can't be swapped.
 */
import { expect, it, vi } from 'vitest'
import { createGatewayScheduleApi } from './schedules'

const SCHEDULE = 'CCCCCCCC-0000-4000-8000-000000000001'

it('rejects invalid ids without a request, and sends null rules as empty text', async () => {
  const send = vi.fn().mockResolvedValue({ ok: true, status: 200, data: {} })
  const api = createGatewayScheduleApi({ get: send, post: send, put: send, patch: send, delete: send })
  const createFailure = (message: string) => ({ ok: false, status: 404, data: { message } })

  expect(await api.getSchedule('17')).toMatchObject(createFailure('Schedule must use an Asset UUID'))
  expect(await api.deleteScheduleEvent(SCHEDULE, 'a')).toMatchObject(
    createFailure('Schedule Event must use an Asset UUID'),
  )
  // The UUID that other calls require is refused here, because this route takes the numeric id.
  expect(await api.invalidateScheduleCache(SCHEDULE)).toMatchObject(
    createFailure('Schedule must use a positive Vantri integer ID'),
  )
  expect(send).not.toHaveBeenCalled()

  await api.invalidateScheduleCache(17)
  await api.createScheduleEvent(SCHEDULE, { summary: 'Closed', rrule: null })
  await api.getSchedules({ pbx_uuid: SCHEDULE, limit: 300 })
  expect(send.mock.calls.map(([path, body]) => [path, body])).toEqual([
    ['/assets/v1/schedules/17/invalidate-cache', undefined],
    [`/assets/v1/schedules/${SCHEDULE}/events`, { summary: 'Closed', rrule: '' }],
    [`/assets/v1/schedules?pbx_uuid=${SCHEDULE}&limit=300`, undefined],
  ])
})
