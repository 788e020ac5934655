/*
 * Takes one banner through a recommended update, its dismissal, a newer revision and then a
 * required update with and without a call. The steps build on each other through shared update,
 * call and dismissal state, so their order matters.
 */
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { AnalyticsTracker } from '@/core/analytics/tracker'
import { changeAppUpdateState } from '@/core/updates/update-state'
import { removeCall, upsertCall } from '@/telephony/calls/call-list'
import { UpdateRequirementBanner } from './update-requirement-banner'

const RECOMMENDED = {
  level: 'recommended',
  currentVersion: '1.1.4',
  recommendedVersion: '1.2.0',
  minimumVersion: null,
  requiredBy: '2026-12-31',
  downloadUrl: null,
  revision: 1,
} as const

const CALL = {
  callUuid: 'a',
  status: 'CONNECTED',
  number: '1',
  name: null,
  startTime: null,
  isOnHold: false,
  isMuted: false,
  callSource: 'softphone',
  direction: 'inbound',
} as const

it('lets the user dismiss a recommended update, but not a required one', async () => {
  const track = vi.spyOn(AnalyticsTracker.prototype, 'track')
  // Spying leaves the real tracker running, so a request made during the test fails here and
  // doesn't reach the network.
  vi.stubGlobal('fetch', vi.fn().mockRejectedValue(new Error('offline')))
  changeAppUpdateState({ requirement: RECOMMENDED })
  const onShow = vi.fn()
  render(<UpdateRequirementBanner onShowCallback={onShow} />)
  expect(screen.getByText('Update Vantri by December 31 to continue to use it.')).toBeTruthy()
  await userEvent.click(screen.getByRole('button', { name: 'Later' }))
  // The new revision is another object with the same level. The dismissal must survive it, so the
  // callback gets no third value and no second "shown" event is tracked.
  act(() => changeAppUpdateState({ requirement: { ...RECOMMENDED, revision: 2 } }))
  expect(onShow.mock.calls).toEqual([[true], [false]])
  const versions = { current_version: '1.1.4', recommended_version: '1.2.0' }
  expect(track.mock.calls).toEqual([
    ['update_recommended_shown', versions],
    ['update_recommended_dismissed', versions],
  ])

  // The level "required" overrides the earlier dismissal.
  act(() => changeAppUpdateState({ requirement: { ...RECOMMENDED, level: 'required', revision: 3 } }))
  expect(screen.getByText(/Save or discard your changes to update/)).toBeTruthy()
  act(() => upsertCall(CALL))
  expect(screen.getByText(/When your call ends, you must update/)).toBeTruthy()
  expect(screen.queryByRole('button')).toBeNull()
  act(() => removeCall(CALL.callUuid))
  // The update state lives outside the component, so it has to be cleared by hand.
  changeAppUpdateState({ requirement: null })
  vi.unstubAllGlobals()
})
