/*
 * Checks that keyboard users don't lose their place when the "Unblock" button removes itself. The
 * row is rendered with the real query client and a faked HTTP transport, so the blocked state
 * passes through the same queries as in the app.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { Logger } from '@/core/logging/logger'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { getContactDetails } from '@/people/contacts/contact-details'
import { ContactNumberRow } from './number-row'

it('keeps the focus in the row after unblocking the number', async () => {
  vi.spyOn(Logger.prototype, 'info').mockImplementation(() => {})
  const transport = getLegacyApiClient().getHttpTransport()
  // Written differently from the contact's number below, so the button appears only if both forms
  // are recognized as the same number.
  const blocked = [{ id: 1, phone_number: { number: '+12025550147' } }]
  vi.spyOn(transport, 'get').mockResolvedValue({ ok: true, status: 200, data: { results: blocked } } as never)
  vi.spyOn(transport, 'delete').mockResolvedValue({ ok: true, status: 204, data: null } as never)
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  const phone_numbers = [{ id: 1, label: 'home', number: '(202) 555-0147' }]
  const contact = getContactDetails(
    { id: 1, given_name: 'Sita', family_name: 'Rai', contact_source_id: 1, phone_numbers },
    undefined,
  )
  render(
    <QueryClientProvider client={queryClient}>
      {contact.numbers.map(number => (
        <ContactNumberRow key={number.id} contact={contact} contactNumber={number} search="" />
      ))}
    </QueryClientProvider>,
  )
  const unblock = await screen.findByRole('button', { name: 'Unblock (202) 555-0147' })
  // Focuses the button and presses Enter, so that the focus is on the very element that
  // disappears.
  unblock.focus()
  await userEvent.keyboard('{Enter}')
  // The focus can move only after the button is gone, so this wait must come first.
  await waitFor(() => expect(screen.queryByRole('button', { name: /^Unblock/ })).toBeNull())
  // "Call" is the first button left in the row.
  expect(document.activeElement?.getAttribute('aria-label')).toBe('Call (202) 555-0147')
})
