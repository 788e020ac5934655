/*
 * Checks that `runScheduleChange` notifies the telephone service both when the action rejects,
 * with the same error object passed on, and when `hasChanged` denies a change.
 */
import { expect, it, vi } from 'vitest'
import { runScheduleChange, schedulesAssetApi } from './schedules-queries'

it('makes calls follow a change that the service has stored although it responded with an error', async () => {
  // Spying works because `schedulesAssetApi` returns the same object on every call.
  const notify = vi
    .spyOn(schedulesAssetApi(), 'invalidateScheduleCache')
    .mockResolvedValue({ ok: true, status: 200, data: null })
  const failure = { ok: false, status: 504, problem: 'SERVER_ERROR' }
  await expect(runScheduleChange({ legacy_id: 17 }, () => Promise.reject(failure))).rejects.toBe(failure)
  expect(notify.mock.calls).toEqual([[17]])
  // All of several requests have failed.
  await runScheduleChange(
    { legacy_id: 18 },
    async () => [failure],
    () => false,
  )
  expect(notify.mock.lastCall).toEqual([18])
})
