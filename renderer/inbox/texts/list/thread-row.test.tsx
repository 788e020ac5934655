/*
 * Renders `ThreadRow` with a name and a search text, and checks which title it shows and which
 * part of it is marked. The cases cover a name, a bare number and a missing name.
 */
import { render, screen } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import type { MessageThread } from '@/core/service/messaging'
import { ThreadRow } from './thread-row'

const THREAD: MessageThread = {
  id: 1,
  message_group_id: 1,
  external_phone_number: '+12025570010',
  name: null,
  unread_message_count: 0,
  latest_message: null,
  created_at: '2026-03-02T09:00:00Z',
  updated_at: '2026-03-02T09:00:00Z',
}

// `undefined` means that nothing is marked. `2025570` matches across the separators, so the mark
// contains them too.
it.each([
  ['Omar Haddad', 'omar', 'Omar Haddad', 'Omar'],
  ['+12025570010', '', '+1 (202) 557-0010', undefined],
  ['+12025570010', '2025570', '+1 (202) 557-0010', '202) 557-0'],
  [null, '+1202', '+1 (202) 557-0010', '+1 (202'],
])('shows a thread named %j, searched for %j, as %j and marks %j', (name, search, title, marked) => {
  render(<ThreadRow thread={{ ...THREAD, name }} isSelected={false} search={search} onSelect={vi.fn()} />)
  const row = screen.getByRole('button', { name: title })
  expect(row.querySelector('mark')?.textContent).toBe(marked)
})
