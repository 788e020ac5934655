import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import type { QueuedText } from '../../../bridge/queued-text'
import { mockShell } from './mock-shell'
import { usePopupCallActions } from './popup-call-actions'
import { type PopupMessageThread, removeQueuedText, removeQueuedTextsFrom } from './popup-text-queue'
import { usePopupMinimize, usePopupWindow } from './popup-window'

afterEach(() => {
  vi.unstubAllGlobals()
  history.replaceState(null, '', '/')
})

const createThread = (id: number, message?: number, unread = 1): PopupMessageThread => ({
  id,
  message_group_id: 1,
  name: null,
  external_phone_number: `+1555000000${id}`,
  unread_message_count: unread,
  latest_message: message
    ? { id: message, body: 'Hi', direction: 'inbound', created_at: '2026-01-01' }
    : null,
  created_at: '2026-01-01',
  updated_at: '2026-01-01',
})

it('queues one text for each latest message, and updates it in place', async () => {
  const variables: { MessageQueue: QueuedText[] } = { MessageQueue: [] }
  const shell = mockShell({ variables, responses: { 'get-main-is-focused': true } })
  const { addTextToPopupQueue, removeReadTexts } = usePopupWindow()
  await Promise.all([
    addTextToPopupQueue([createThread(1, 10), createThread(2)]),
    addTextToPopupQueue([createThread(1, 10, 5)]),
    addTextToPopupQueue([createThread(1, 11)]),
  ])
  const queue = variables.MessageQueue
  const formatTexts = (texts: QueuedText[]) => texts.map(text => `${text._id}: ${text.unread_message_count}`)
  expect(formatTexts(queue)).toEqual(['10: 5', '2: 1', '11: 1'])
  expect(shell.sent).toEqual(Array(3).fill(['show-popup-window']))
  expect(formatTexts(removeQueuedText(queue, '10'))).toEqual(['2: 1', '11: 1'])
  expect(formatTexts(removeQueuedTextsFrom(queue, '+15550000001'))).toEqual(['2: 1'])
  await removeReadTexts(({ id }) => id === 1)
  expect(formatTexts(variables.MessageQueue)).toEqual(['2: 1'])
})

it('does not show texts of the previous PBX after a switch', async () => {
  const variables: { MessageQueue: QueuedText[] } = { MessageQueue: [] }
  mockShell({ variables })
  const store = getDefaultStore()
  store.set(userSessionDataAtom, { pbxId: 7 })
  const adding = usePopupWindow().addTextToPopupQueue([createThread(1, 10)])
  store.set(userSessionDataAtom, { pbxId: 8 })
  await adding
  expect(variables.MessageQueue).toEqual([])
})

it.each([
  ['/messaging/4', true, []],
  ['/messaging/4', false, [['show-popup-window']]],
  ['/messaging/4', undefined, []],
  ['/calls', true, [['show-popup-window']]],
])('on the page %s, with the main window focused: %s, sends %o', async (address, isFocused, sent) => {
  history.replaceState(null, '', address)
  const responses = isFocused === undefined ? {} : { 'get-main-is-focused': isFocused }
  const shell = mockShell({ responses, variables: { MessageQueue: [] } })
  await usePopupWindow().addTextToPopupQueue([createThread(1, 10)])
  expect(shell.sent).toEqual(sent)
})

it.each([
  [350, 400],
  [600, 600],
  [undefined, 739],
])('shrinks a popup of height %s and restores it to %s', async (height, restored) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const shell = mockShell({ responses: height === undefined ? {} : { 'get-popup-window-height': height } })
  const { result } = renderHook(usePopupMinimize)
  for (const isMinimized of [true, false]) {
    await act(() => result.current.toggleMinimize())
    expect(result.current.isMinimized).toBe(isMinimized)
  }
  expect(shell.sent).toEqual([
    ['change-popup-dimensions', { width: 417, height: 80 }],
    ['change-popup-dimensions', { width: 417, height: restored }],
  ])
})

it('sends call actions to the shell, and does nothing in a browser', async () => {
  const { parkCall, isMainWindowFocused } = usePopupCallActions()
  parkCall('5901', 'a')
  expect(await isMainWindowFocused()).toBe(true)
  const shell = mockShell()
  parkCall('5901', 'a')
  expect(shell.sent).toEqual([['popup-park-call', '5901', 'a']])
})
