import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, it, vi } from 'vitest'
import { playShell } from '@/core/desktop/play-shell'
import { POPUP_EXAMPLE_CALLS } from './popup-examples'
import { PopupPage } from './popup-page'

afterEach(() => void vi.unstubAllGlobals())

const ringing = { callUuid: 'a', status: 'RINGING', direction: 'inbound', callSource: 'softphone' }
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))

async function open(CallList: object[]) {
  const variables = { CallList, MessageQueue: [{ _id: '1' }] }
  const shell = playShell({ variables, answers: { 'get-popup-window-height': 600 } })
  render(<PopupPage />)
  await act(async () => {})
  return { ...shell, variables }
}

it.each([
  ['an ended call', { ...ringing, status: 'ENDED' }, true],
  ['a call of the user', { ...ringing, direction: 'outbound' }, true],
  ['a call fetched from its spot', { ...ringing, direction: 'outbound', isUnparked: true }, false],
  ['a ringing call', ringing, false],
])('leads to the main window, and goes unless it has more to show: %s', async (_what, call, goes) => {
  const { sent, variables } = await open([call])
  await press('Dismiss')
  expect([variables.MessageQueue, sent.splice(0)]).toEqual([[], [['hide-popup-window']]])
  await press('Vantri')
  expect(sent).toEqual([['focus-main-window'], ...(goes ? [['hide-popup-window']] : [])])
})

it('rings for a call that waits, and once only while the user talks to another', async () => {
  const { tell } = await open(POPUP_EXAMPLE_CALLS)
  const readTone = () => document.querySelector('audio')?.loop
  expect(readTone()).toBe(false)
  const [answered, waiting] = POPUP_EXAMPLE_CALLS
  act(() => tell('CallList', [{ ...answered, isOnHold: true }, waiting]))
  expect(readTone()).toBe(true)
  act(() => tell('CallList', [answered]))
  expect(readTone()).toBeUndefined()
})

it('keeps the height that it had before it was minimised', async () => {
  const { sent } = await open([])
  const resize = (innerHeight: number) => {
    Object.assign(window, { innerWidth: 417, innerHeight })
    fireEvent(window, new Event('resize'))
  }
  resize(600)
  await press('Minimize')
  resize(80)
  await press('Expand')
  resize(600)
  const size = { width: 417, height: 600 }
  expect(sent).toEqual([
    ['save-popup-dimensions', size],
    ['change-popup-dimensions', { width: 417, height: 80 }],
    ['change-popup-dimensions', size],
    ['save-popup-dimensions', size],
  ])
})
