/*
 * Tests the quick dial view through its visible rows and button names, with the actions of the
 * phone replaced by spies. The tests share the default Jotai store and the query client, so the
 * hooks fill and empty these around each test. Time is faked because buttons ignore clicks that
 * come too soon after they appear or change. `press` waits that time out, while `click` does not.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { act, fireEvent, render, screen } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { MemoryRouter, useLocation } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { Logger } from '@/core/logging/logger'
import { ignoreAccidentalClicks } from '@/core/page/accidental-clicks'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { updateSpeedDial } from '@/core/settings/speed-dials'
import { createTrackedLinesAndLotsActions } from '@/core/settings/tracked-lines-and-lots'
import { addToConference } from '@/telephony/calls/call-list'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { presencesAtom } from '@/telephony/phone/presences'
import { storeRecentlyDialedCall } from '@/telephony/recent-calls/recently-dialed-calls'
import { PresenceState } from '@/telephony/sip/presence'
import { clearMockCalls, mockCalls } from '../mock-calls'
import { QuickDial } from './quick-dial'

const PBX = 7
/**
 * The spies stay in place for the whole file. `vi.clearAllMocks` empties their recorded calls
 * before each test but keeps the resolved `true`, so no test places a real call.
 */
const startCall = vi.spyOn(phoneActions, 'startCall').mockResolvedValue(true)
const parkCall = vi.spyOn(phoneActions, 'parkCall').mockResolvedValue(true)
const transferCall = vi.spyOn(phoneActions, 'transferCall').mockResolvedValue(true)

beforeEach(() => {
  // Fakes just what is listed here. Promises still settle by themselves, so the asynchronous `act`
  // in `click` needs no timer to advance.
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'] })
  vi.clearAllMocks()
  vi.spyOn(Logger.prototype, 'error').mockImplementation(() => {})
  // The list renders only the rows that fit its height.
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockImplementation(function (this: HTMLElement) {
    // Gives the scrolling list room for many rows of 60 pixels, since jsdom-like test pages have
    // no layout and would report a height of 0.
    return this.hasAttribute('data-scrolling-list') ? 1_000 : 60
  })
  getDefaultStore().set(userSessionDataAtom, { pbxId: PBX, sessionUser: { id: 1 } })
  // Returned because Vitest runs a function that `beforeEach` returns as the cleanup after the
  // test.
  return ignoreAccidentalClicks()
})
afterEach(() => {
  // Needs `act`, as components may still be mounted and listening to the calls.
  act(clearMockCalls)
  getDefaultStore().set(presencesAtom, new Map())
  getDefaultStore().set(userSessionDataAtom, {})
  queryClient.clear()
  vi.useRealTimers()
})

/**
 * An `output` element has the implicit role `status`, by which a test can find the current path.
 */
const Address = () => <output>{useLocation().pathname}</output>
const show = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <MemoryRouter>
        <QuickDial />
        <Address />
      </MemoryRouter>
    </QueryClientProvider>,
  )
/**
 * The texts of a row are joined without a space, so a badge '1003' and the name 'Mia' read
 * '1003Mia'. Group headings are list items too.
 */
const rows = () => screen.getAllByRole('listitem').map(row => row.textContent)
const click = (name: string) => act(async () => void fireEvent.click(screen.getByRole('button', { name })))
/** Clicks a button once it accepts clicks. */
const press = (name: string) => {
  act(() => vi.advanceTimersByTime(500))
  return click(name)
}
/**
 * Replaces the whole map, so a presence that was set before for another target is gone.
 */
const setPresence = (target: string, presence: PresenceState) =>
  act(() => getDefaultStore().set(presencesAtom, new Map([[target, presence]])))

it('explains each empty group, and links to its settings', async () => {
  // Both lots have to go before the parking group counts as empty.
  for (const id of [1, 2]) createTrackedLinesAndLotsActions(PBX).removeParkingLot(id)
  show()
  expect(rows()).toEqual([
    'Parking Spots',
    expect.stringMatching(/^To show parking spots here/),
    'Line Extensions',
    expect.stringMatching(/^Add any line extension/),
    'Speed Dial',
    expect.stringMatching(/^Store numbers/),
  ])
  await press('Phone settings: Line Extensions')
  expect(screen.getByRole('status').textContent).toBe('/settings/phone')
})

it('offers the right actions for each entry', async () => {
  createTrackedLinesAndLotsActions(PBX).removeParkingLot(2)
  createTrackedLinesAndLotsActions(PBX).addTrackedExtension({
    id: 3,
    name: 'Mia',
    number: '1003',
    uuid: 'mia',
  })
  updateSpeedDial('Laboratory', '(202) 555-0188')
  updateSpeedDial('Help', '911')
  show()
  // No presence is set for Mia, hence 'Unknown' in the name of the button.
  await press('Start call: Mia, Unknown')
  expect(startCall).toHaveBeenLastCalledWith('1003', undefined)
  await press('Start call: Laboratory')
  expect(startCall).toHaveBeenLastCalledWith('(202) 555-0188', undefined)
  setPresence('park+5901', PresenceState.Unavailable)
  await press('Pick up call: Parking 1, Occupied')
  expect(startCall).toHaveBeenLastCalledWith('5901', undefined)

  act(() => mockCalls({ a: {} }))
  // This is a check as well: `getByRole` throws if the button is missing. The current call must
  // not turn picking up into parking while the lot is occupied.
  screen.getByRole('button', { name: 'Pick up call: Parking 1, Occupied' })
  setPresence('park+5901', PresenceState.Available)
  await press('Park call: Parking 1, Available')
  expect(parkCall).toHaveBeenLastCalledWith('a', '5901')
  await press('Transfer call: Mia, Unknown')
  expect(transferCall).toHaveBeenLastCalledWith('a', '1003')
  // Speed dials pass no `transferTarget`, so they have no transfer button.
  expect(screen.queryByRole('button', { name: 'Transfer call: Laboratory' })).toBeNull()
  await press('Start a new call: Laboratory')
  // The four calls are Mia, Laboratory, the lot 5901 and now Laboratory again.
  expect(startCall).toHaveBeenCalledTimes(4)
  // Two calls reach the limit. The next press on Laboratory leaves the count at four, while the
  // emergency number still gets through.
  act(() => mockCalls({ a: {}, b: {} }))
  await press('Start a new call: Laboratory')
  expect(startCall).toHaveBeenCalledTimes(4)
  await press('Start a new call: Help')
  expect(startCall).toHaveBeenLastCalledWith('911', undefined)

  // A call can't be transferred to its own remote party.
  act(() => mockCalls({ a: { number: '1003' } }))
  await press('Transfer call: Mia, Unknown')
  // An unanswered call can't be parked or transferred, and neither can one caller of a conference.
  act(() => mockCalls({ a: { status: 'RINGING', direction: 'outbound' } }))
  await press('Park call: Parking 1, Available')
  act(() => mockCalls({ a: {}, b: {} }))
  act(() => addToConference(['a', 'b']))
  await press('Park call: Parking 1, Available')
  await press('Transfer call: Mia, Unknown')
  // Both counts are still 1, from the first parking and the first transfer, so none of the four
  // presses since then had an effect. The buttons had to be present, or `press` would have thrown.
  expect([parkCall.mock.calls.length, transferCall.mock.calls.length]).toEqual([1, 1])
})

it('picks up no call if one was parked just before the click on "Park call"', async () => {
  act(() => mockCalls({ a: {} }))
  setPresence('park+5901', PresenceState.Available)
  show()
  // Makes the park button ready for clicks. The change of presence then swaps it for the pick-up
  // button, whose waiting time starts anew.
  act(() => vi.advanceTimersByTime(500))
  setPresence('park+5901', PresenceState.Unavailable)
  // Uses `click`, because `press` would let the waiting time pass and the call would be picked up.
  await click('Pick up call: Parking 1, Occupied')
  expect(startCall).not.toHaveBeenCalled()
  await press('Pick up call: Parking 1, Occupied')
  expect(startCall).toHaveBeenCalledOnce()
})

it('lists the recently called contacts by name, if known', async () => {
  show()
  await press('Recently Dialed')
  screen.getByText('No Recently Dialed Numbers')
  const sita = {
    contact: { id: 5, name: 'Sita Rai' },
    contactNumber: { number: '2025550147', label: 'home' },
  }
  act(() => {
    storeRecentlyDialedCall(PBX, '2025550188', () => undefined)
    storeRecentlyDialedCall(PBX, '1003', () => 'Mia')
    storeRecentlyDialedCall(PBX, sita, () => undefined)
  })
  // The newest comes first. A contact shows the label and number below its name, an extension has
  // its number in the badge, and a number without a name takes the place of the name.
  expect(rows()).toEqual(['Sita RaiHome: (202) 555-0147', '1003Mia', '(202) 555-0188'])
  await press('Start call: Sita Rai')
  expect(startCall).toHaveBeenLastCalledWith(
    expect.objectContaining({ contact: expect.objectContaining({ id: 5 }) }),
    undefined,
  )
})

it('calls the same contact again with a second click in the same place', async () => {
  storeRecentlyDialedCall(PBX, '2025550199', () => undefined)
  storeRecentlyDialedCall(PBX, '2025550188', () => undefined)
  show()
  await press('Recently Dialed')
  const list = document.querySelector('[data-scrolling-list]') ?? document.body
  fireEvent.mouseEnter(list)
  // Calls the lower of the two contacts again, which would move it to the top if the mouse were
  // not on the list.
  act(() => storeRecentlyDialedCall(PBX, '2025550199', () => undefined))
  expect(rows().slice(0, 2)).toEqual(['(202) 555-0188', '(202) 555-0199'])
  // The new order appears as soon as the mouse leaves.
  fireEvent.mouseLeave(list)
  expect(rows().slice(0, 2)).toEqual(['(202) 555-0199', '(202) 555-0188'])
})
