import { InfiniteQueryObserver } from '@tanstack/react-query'
import { afterEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { contactQuery, infiniteContactListQuery, infiniteContactSuggestionsQuery } from './contact-queries'

const PBX = 7
const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')
const mockResponse = (data: unknown) => get.mockResolvedValueOnce({ ok: true, status: 200, data } as never)
const mockContactNames = (...names: string[]) =>
  mockResponse({
    count: names.length,
    next: null,
    previous: null,
    results: names.map((given_name, id) => ({ id, given_name, contact_source_id: 1 })),
  })

afterEach(() => queryClient.clear())

function openList() {
  const list = new InfiniteQueryObserver(queryClient, infiniteContactListQuery(PBX, { search: 'rai' }))
  const close = list.subscribe(() => {})
  return { close, names: () => list.getCurrentResult().data?.map(contact => contact.given_name) }
}

it('refetches the list when it opens again, and updates it with the response for a single contact', async () => {
  mockContactNames('Sita')
  const first = openList()
  await vi.waitFor(() => expect(first.names()).toEqual(['Sita']))
  first.close()
  mockContactNames('Sita', 'Ravi')
  const { names } = openList()
  await vi.waitFor(() => expect(names()).toEqual(['Sita', 'Ravi']))

  mockResponse({ id: 1, given_name: 'Ravindra', contact_source_id: 1 })
  await queryClient.fetchQuery(contactQuery(PBX, 1))
  expect(names()).toEqual(['Sita', 'Ravindra'])
  get.mockResolvedValueOnce({ ok: false, status: 404, data: null } as never)
  await expect(queryClient.fetchQuery(contactQuery(PBX, 1))).rejects.toMatchObject({ status: 404 })
  expect(names()).toEqual(['Sita'])
})

it('suggests all matching contacts, the best match first', async () => {
  const byName = Array.from({ length: 60 }, (_, id) => ({ id, contact_source_id: 1 }))
  const bestMatch = 40
  const byRelevance = [...byName.splice(bestMatch, 1), ...byName]
  get.mockImplementation(async address => {
    const query = new URL(address, 'https://api.vantri.example').searchParams
    const contacts = query.has('ordering')
      ? byRelevance.toSorted((one, other) => one.id - other.id)
      : byRelevance
    const [offset, limit] = [Number(query.get('offset')), Number(query.get('limit'))]
    const results = contacts.slice(offset, offset + limit)
    const next = offset + limit < contacts.length ? `?offset=${offset + limit}` : null
    return { ok: true, status: 200, data: { count: contacts.length, next, previous: null, results } } as never
  })
  const list = new InfiniteQueryObserver(queryClient, infiniteContactSuggestionsQuery(PBX, 'rai'))
  const close = list.subscribe(() => {})
  await list.refetch()
  for (let page = 0; page < 5; page++) await list.fetchNextPage()
  expect(list.getCurrentResult().data).toEqual(byRelevance)
  close()
})
