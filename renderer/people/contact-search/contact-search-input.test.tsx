/*
 * Tests the search field with a mocked transport that serves two contact sources and three
 * contacts. Two flags make either kind of request fail, and `searches` reads back which contact
 * requests were sent. The field is controlled, so a small wrapper holds its value. Timing matters
 * in these tests: typing is followed by a delayed search, and an error appears only after several
 * retries.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { useState } from 'react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { ContactSourceKind } from '@/core/formats/contact-sources'
import { Logger } from '@/core/logging/logger'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { ContactSearchInput } from './contact-search-input'

const number = (id: number, text: string, label = 'home') => ({ id, label, number: text })
/**
 * The second contact has the same number under the IDs 2 and 4, which must give a single option,
 * and its primary number 3 must come first although it is second here. Its lowercase names show
 * that options are capitalized, and the last contact has no number at all.
 */
const CONTACTS = [
  { id: 1, given_name: 'Mia', family_name: '', contact_source_id: 1, phone_numbers: [number(1, '1003')] },
  {
    id: 2,
    given_name: 'ana',
    family_name: 'van der Hulst',
    contact_source_id: 2,
    phone_numbers: [number(2, '+12025550147'), number(3, '+12025550148', 'work'), number(4, '+12025550147')],
    primary_phone_number: { id: 3 },
  },
  { id: 3, given_name: 'Sita', family_name: 'Rai', contact_source_id: 2, phone_numbers: [] },
]
const SOURCES = [
  { id: 1, name: 'Colleagues', source: ContactSourceKind.Extensions },
  { id: 2, name: 'Patients', source: ContactSourceKind.Curve },
]

let hasSources = true
let hasContacts = true
const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')
const searches = () =>
  get.mock.calls.flatMap(([path]) => {
    // The base only makes relative paths parseable.
    const { pathname, searchParams } = new URL(path, 'https://service.invalid')
    return pathname.endsWith('/contacts/') ? [searchParams] : []
  })

beforeEach(() => {
  vi.spyOn(Logger.prototype, 'error').mockImplementation(() => {})
  hasSources = true
  hasContacts = true
  // Also drops the recorded calls, so that `searches` contains only those of the current test.
  get.mockReset()
  get.mockImplementation((async (path: string) => {
    const { pathname, searchParams } = new URL(path, 'https://service.invalid')
    const isSourcesRequest = pathname.endsWith('/contact-sources/')
    const isAvailable = isSourcesRequest ? hasSources : hasContacts
    if (!isAvailable) return { ok: false, status: 503, data: null, problem: 'SERVER_ERROR' }
    // Without source IDs, all contacts match. The search text is ignored, so the results depend
    // only on the sources.
    const sourceIds = searchParams.get('contact_source_ids')?.split(',')
    const matches = CONTACTS.filter(contact => sourceIds?.includes(String(contact.contact_source_id)) ?? true)
    const results = isSourcesRequest ? SOURCES : matches
    return { ok: true, status: 200, data: { count: results.length, next: null, previous: null, results } }
  }) as never)
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
})
afterEach(() => {
  queryClient.clear()
  getDefaultStore().set(userSessionDataAtom, {})
})

/**
 * Keeps the typed text, since the field shows only the value it is given. The properties come last
 * so that a test can override anything.
 */
function Recipient(properties: Partial<Parameters<typeof ContactSearchInput>[0]>) {
  const [value, setValue] = useState('')
  return <ContactSearchInput value={value} onValueChange={setValue} {...properties} />
}
const show = (properties: Parameters<typeof Recipient>[0] = {}) =>
  render(
    <QueryClientProvider client={queryClient}>
      <Recipient {...properties} />
    </QueryClientProvider>,
  )
const field = () => screen.getByRole<HTMLInputElement>('combobox', { name: 'Recipient name or number' })
const options = async () => (await screen.findAllByRole('option')).map(option => option.textContent)

it('sends one search for quickly typed text, and offers each number of the contacts found', async () => {
  show()
  await userEvent.type(field(), 'ana hulst')
  // The list isn't open right after typing, because the search waits for a pause.
  expect(screen.queryByRole('listbox')).toBeNull()
  expect(await options()).toEqual([
    'Mia1003',
    'Ana Van Der HulstWork: +1 (202) 555-0148',
    'Ana Van Der HulstHome: +1 (202) 555-0147',
    'Sita RaiNo number',
  ])
  // The first request has no search text. The second one has the whole text, so no request was
  // sent for the letters in between.
  expect(searches().map(query => query.get('search'))).toEqual([null, 'ana hulst'])

  await userEvent.keyboard('{ArrowUp}{Enter}')
  expect(field().value).toBe('ana hulst')
  await userEvent.keyboard('{Escape}')
  expect([field().value, screen.queryByRole('listbox')]).toEqual(['ana hulst', null])
  // Three presses lead to the second option, the work number, because one of them is used up by
  // reopening the list after Escape.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{Enter}')
  expect([field().value, screen.queryByRole('listbox')]).toEqual(['+1 (202) 555-0148', null])
})

it('accepts any text and number while no contacts can be suggested', async () => {
  // Excluding a kind requires the sources, because requests name the source IDs to include. When
  // the sources can't be loaded, no contacts are requested at all.
  hasSources = false
  show({ excludedKinds: [ContactSourceKind.Extensions] })
  await userEvent.type(field(), 'Room 12')
  expect(field().value).toBe('Room 12')
  await userEvent.clear(field())
  await userEvent.type(field(), '2025550147')
  // Ten digits are formatted as a phone number, while "Room 12" above stays as typed.
  expect(field().value).toBe('(202) 555-0147')
  expect(searches()).toEqual([])
})

it('shows an error when searching for a name fails, and repeats the search at the next click', async () => {
  hasContacts = false
  show()
  await userEvent.type(field(), '1003')
  // The search is delayed, so this waits until the request for the digits has been sent.
  await waitFor(() => expect(searches().at(-1)?.get('search')).toBe('1003'))
  expect(screen.queryByText(/^Something went wrong/)).toBeNull()
  await userEvent.clear(field())
  await userEvent.type(field(), 'mia')
  // The error appears after three retries.
  await screen.findByText(/^Something went wrong/, {}, { timeout: 15_000 })
  // The service works again from here on, but it takes the click to repeat the failed search.
  hasContacts = true
  await userEvent.click(field())
  expect((await options())[0]).toBe('Mia1003')
  expect(screen.queryByText(/^Something went wrong/)).toBeNull()
})

it('leaves out extensions, and shows an invalid number only after leaving the field', async () => {
  show({ excludedKinds: [ContactSourceKind.Extensions], isInvalid: true })
  await userEvent.click(field())
  // Only source 2 remains, so Mia, who comes first in the other tests, is missing.
  expect((await options())[0]).toContain('Hulst')
  expect(screen.queryByText('Invalid phone number')).toBeNull()
  // The number counts as invalid from the start, but the message has to wait until the focus
  // leaves the field.
  await userEvent.tab()
  await waitFor(() => expect(screen.getByText('Invalid phone number')).toBeDefined())
})
