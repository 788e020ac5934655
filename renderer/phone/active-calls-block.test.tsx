import { act, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, expect, it, vi } from 'vitest'
import { mockShell } from '@/core/desktop/mock-shell'
import { callPopSettingAtom } from '@/core/settings/call-pop'
import { mockWebPhone } from '@/core/settings/mock-web-phone'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { joinConference } from '@/telephony/calls/call-list'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { sipRegistrationStateAtom, transportConnectionStateAtom } from '@/telephony/sip/sip-state'
import type { PhoneCall } from '../../bridge/calls'
import { ActiveCallsBlock } from './active-calls-block'
import { clearCalls, playCalls } from './play-calls'

afterEach(() => {
  act(clearCalls)
  act(() => changeAppSettings('webPhone', { doNotDisturbTimestamp: undefined }))
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

function show(calls: Record<string, Partial<PhoneCall>>, isCollapsed = false) {
  playCalls(calls)
  const routes = [{ path: '*', element: <ActiveCallsBlock isCollapsed={isCollapsed} /> }]
  const router = createMemoryRouter(routes)
  render(<RouterProvider router={router} />)
  return router
}

/** Each card as its words and its buttons. */
const readCards = () =>
  screen.queryAllByRole('listitem').map(card => {
    const buttons = within(card).queryAllByRole('button')
    return [card.textContent, ...buttons.map(button => button.getAttribute('aria-label'))]
  })

const outside = { direction: 'outbound', number: '1003' } as const
const phone = '+1 (202) 555-0101'

it.each<[string, Record<string, Partial<PhoneCall>>, unknown[]]>([
  [
    'one talks and one waits',
    { a: {}, b: { ...outside, isOnHold: true } },
    [
      [`Connecting${phone}`, 'End Call', 'Mute Call', 'Hold Call'],
      ['On Hold1003', 'End Call', 'Mute Call', 'Switch to Call', 'Warm Transfer'],
    ],
  ],
  [
    'another one rings',
    {
      a: { startTime: new Date(0), answeredAt: new Date(2100, 0) },
      b: { ...outside, status: 'RINGING', direction: 'inbound' },
    },
    [
      [`Connected 0:00${phone}`, 'End Call', 'Mute Call', 'Hold Call'],
      ['Ringing1003', 'End Call', 'Mute Call'],
    ],
  ],
  [
    'another one could not be put on hold',
    { a: {}, b: outside },
    [
      [`Connecting${phone}`, 'End Call', 'Mute Call', 'Hold Call'],
      ['Connecting1003', 'End Call', 'Mute Call', 'Switch to Call', 'Warm Transfer'],
    ],
  ],
  [
    'somebody is called',
    { a: { ...outside, status: 'CONNECTING' } },
    [['Dialing...1003', 'End Call', 'Mute Call']],
  ],
  ['a desk phone is in use', { a: { callSource: 'deskphone' } }, []],
  [
    'a caller hides',
    { a: { isOnHold: true, number: 'Unknown Number', isPageOrIntercom: true } },
    [['On HoldPage/Intercom', 'End Call', 'Mute Call', 'Resume Call']],
  ],
])('offers what makes sense while %s', (_when, calls, cards) => {
  show(calls)
  expect(readCards()).toEqual(cards)
})

it('can be answered here too where calls pop up: a popup can be dismissed while it rings', () => {
  mockShell()
  act(() => getDefaultStore().set(callPopSettingAtom, { callPopEnabled: true }))
  show({ a: { status: 'RINGING', direction: 'inbound' } })
  expect(readCards()).toEqual([[`Ringing${phone}`, 'End Call', 'Mute Call', 'Answer Call']])
  act(() => getDefaultStore().set(callPopSettingAtom, { callPopEnabled: false }))
})

it('hides callers from whoever is not to be disturbed, but not whom they call', () => {
  mockWebPhone()
  changeAppSettings('webPhone', { doNotDisturbTimestamp: null })
  show({ a: { ...outside, status: 'RINGING' }, b: { status: 'RINGING' } })
  expect(readCards()).toEqual([['Ringing1003', 'End Call', 'Mute Call']])
})

it.each([
  ['plays the ringback tone', {}, 1],
  ['leaves it to the remote party, if that is heard already', { hasEarlyMedia: true }, 0],
])('%s while a call rings', (_what, fields, tones) => {
  show({ a: { ...outside, status: 'RINGING', ...fields } })
  expect(document.querySelectorAll('audio#ringback')).toHaveLength(tones)
})

it.each([
  ['line', () => getDefaultStore().set(transportConnectionStateAtom, 'DISCONNECTED')],
  ['registration', () => getDefaultStore().set(sipRegistrationStateAtom, 'Unregistered')],
])('leaves a call that is heard its buttons without a %s', (_what, lose) => {
  show({ a: { startTime: new Date() } })
  act(lose)
  expect(readCards()).toEqual([[`Reconnecting...${phone}`, 'End Call', 'Mute Call', 'Hold Call']])
})

it('joins two calls, but nobody who still rings', async () => {
  const merge = vi.spyOn(phoneActions, 'mergeCalls').mockResolvedValue()
  show({ a: {}, b: { status: 'RINGING' } })
  expect(screen.getByRole('button', { name: 'Merge Calls' }).getAttribute('aria-disabled')).toBe('true')
  act(() => playCalls({ a: {}, b: { isOnHold: true }, c: { status: 'RINGING' } }))
  await userEvent.click(screen.getByRole('button', { name: 'Merge Calls' }))
  expect(merge).toHaveBeenCalledWith(['a', 'b'])
  act(() => joinConference(['a', 'b']))
  expect(readCards()).toEqual([
    [expect.stringMatching(/2 Participants$/), 'End Call', 'Mute Call', 'Hold Call'],
    [`Ringing${phone}`, 'End Call', 'Mute Call'],
  ])
  expect(screen.getByRole('button', { name: 'End Conference' })).toBeDefined()
})

it('takes a double click for one press: "Split" comes up in the place of "Merge"', async () => {
  const merge = vi
    .spyOn(phoneActions, 'mergeCalls')
    .mockImplementation(async callUuids => act(() => joinConference(callUuids)))
  const split = vi.spyOn(phoneActions, 'splitCalls').mockResolvedValue()
  show({ a: {}, b: { isOnHold: true } })
  await userEvent.dblClick(screen.getByRole('button', { name: 'Merge Calls' }))
  expect(merge).toHaveBeenCalledOnce()
  expect(split).not.toHaveBeenCalled()
})

it('leaves badges in a collapsed navigation, which lead to the call', async () => {
  const switchCall = vi.spyOn(phoneActions, 'switchCall').mockResolvedValue()
  const router = show({ a: {}, b: { isOnHold: true } }, true)
  expect(readCards().map(([text]) => text)).toEqual(['Conn', 'Hold'])
  await userEvent.click(screen.getByRole('button', { name: `${phone}, On Hold` }))
  expect(switchCall).toHaveBeenCalledWith('b')
  await userEvent.click(screen.getByRole('button', { name: `${phone}, Connecting` }))
  expect(router.state.location.pathname).toBe('/web-phone')
})
