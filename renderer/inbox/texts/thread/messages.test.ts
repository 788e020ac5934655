import { renderHook } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { getScreenReaderAnnouncement } from '@/core/announcements/announcer'
import type { TextMessage } from '@/core/service/messaging'
import { isEmojiOnly, looksLikeTextArt } from './classify-text'
import { groupMessagesByDay } from './group-messages-by-day'
import { useMessageAnnouncements } from './use-message-announcements'

it.each([
  ['😀', true],
  [' 👍🏽👩‍⚕️❤️ ', true],
  ['😀 hello', false],
  ['', false],
])('detects whether %o contains only emojis: %s', (body, expected) => {
  expect(isEmojiOnly(body)).toBe(expected)
})

it.each([
  [' /\\_/\\ \n( o.o )\n > ^ < ', true],
  ['( o.o )\n > ^ < ', false],
  [' /\\_/\\ \n( ö.ö )\n > ^ < ', false],
  ['Dear all,\nthe practice is closed next week because we are on holiday.\nBye', false],
])('detects whether %o is text art: %s', (body, expected) => {
  expect(looksLikeTextArt(body)).toBe(expected)
})

it('shows sender and time once a minute, and again on the next day', () => {
  const createEntry = (created_at: string, sender = 'inbound') => ({ created_at, sender })
  const days = groupMessagesByDay([
    createEntry('2026-03-03T23:59:10'),
    createEntry('2026-03-03T23:59:50'),
    createEntry('2026-03-03T23:59:55', 'outbound'),
    createEntry('2026-03-04T00:00:05', 'outbound'),
    createEntry('2026-03-04T00:00:10', 'outbound'),
  ])
  expect(days.map(({ entries }) => entries.map(({ isFirst }) => isFirst))).toEqual([
    [true, false, true],
    [true, false],
  ])
})

it('announces a message without text, and the number of several', async () => {
  const image: TextMessage = { id: 1, body: null, direction: 'inbound', created_at: '2026-03-03T16:30:00Z' }
  const { rerender } = renderHook(({ messages }) => useMessageAnnouncements(messages, 'Sita Rai'), {
    initialProps: { messages: [image] },
  })
  rerender({ messages: [{ ...image, id: 2 }, image] })
  expect(getScreenReaderAnnouncement('polite')?.message).toBe('New message from Sita Rai: Attachment')
  rerender({ messages: [{ ...image, id: 4 }, { ...image, id: 3 }, image] })
  // The announcer leaves a second between two messages.
  await vi.waitFor(
    () => expect(getScreenReaderAnnouncement('polite')?.message).toBe('2 new messages from Sita Rai'),
    3_000,
  )
})
