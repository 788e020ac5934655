import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, it, vi } from 'vitest'
import { mockShell } from '@/core/desktop/mock-shell'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import type { QueuedText } from '../../../bridge/queued-text'
import { PopupUnreadTextList } from './popup-unread-text-list'
import { formatTimeAgo } from './time-ago'

afterEach(() => void vi.unstubAllGlobals())

const createText = (_id: string, external_phone_number: string, name: string | null = null): QueuedText => ({
  _id,
  type: 'message',
  id: Number(_id) * 10,
  message_group_id: 1,
  name,
  external_phone_number,
  unread_message_count: 1,
  latest_message: { id: Number(_id), body: `Text ${_id}`, direction: 'inbound', created_at: '2026-03-03' },
  created_at: '2026-03-03',
  updated_at: '2026-03-03',
})

function Queue() {
  const [texts] = useSharedVariable('MessageQueue', [])
  return (
    <>
      <button type="button" role="tab" aria-selected="true">
        Messages
      </button>
      {texts.length > 0 && <PopupUnreadTextList texts={texts} />}
    </>
  )
}

async function open(...MessageQueue: QueuedText[]) {
  const shell = mockShell({ variables: { MessageQueue } })
  render(<Queue />)
  await act(async () => {})
  return shell
}

/** Clicks a button once it accepts clicks. */
const press = (name: string | RegExp) => waitFor(() => userEvent.click(screen.getByRole('button', { name })))
const findOpen = () => screen.queryByRole('button', { expanded: true })?.textContent ?? undefined

it('opens a text in the main window, and removes all texts from the same number', async () => {
  const { sent } = await open(
    createText('1', '+12025560001', 'Ana'),
    createText('2', '+12025560002'),
    createText('3', '+12025560001', 'Ana'),
  )
  expect(findOpen()).toMatch(/^Ana/)
  await press('Open Message')
  expect(sent).toEqual([['focus-main-window', 'open-messages', { threadId: 10 }]])
  expect(findOpen()).toMatch(/^Unknown Sender/)
  expect(screen.getAllByRole('listitem')).toHaveLength(1)
})

it('moves the focus to the next text after dismissing one, and to the tab after the last one', async () => {
  const { sent } = await open(createText('1', '1'), createText('2', '2', 'Ben'), createText('3', '3', 'Cem'))
  const focused = () => document.activeElement?.textContent
  await press(/^Cem/)
  await press('Dismiss')
  expect([focused(), findOpen()]).toEqual([expect.stringMatching(/^Ben/), undefined])
  await userEvent.keyboard('{Enter}')
  await press('Dismiss')
  expect(findOpen()).toMatch(/^Unknown Sender/)
  await press('Dismiss')
  expect([focused(), screen.queryByRole('listitem')]).toEqual(['Messages', null])
  expect(sent).toEqual([])
})

it('hides the content of texts until the user turns privacy off, and stores that setting', async () => {
  await open(createText('1', '1'))
  expect(screen.getByText('Text 1').dataset.private).toBe('true')
  await userEvent.click(screen.getByRole('switch', { name: 'Privacy' }))
  expect(screen.getByText('Text 1').dataset.private).toBeUndefined()
  expect(JSON.parse(localStorage.getItem('popupSettings') ?? '')).toEqual({ textPrivacy: false })
})

it.each([
  [0, 'just now'],
  [59, '59 mins ago'],
  [61, '1 hour ago'],
  [1439, '23 hours ago'],
  [1440, '1 day ago'],
])('formats the age of a text of %i minutes: %s', (minutes, expected) => {
  expect(formatTimeAgo(new Date(Date.now() - minutes * 60_000).toISOString())).toBe(expected)
})
