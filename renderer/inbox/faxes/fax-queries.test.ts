import { afterEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { faxQuery } from './fax-queries'

const PBX = 7
const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')
const mockResponse = (data: unknown) => get.mockResolvedValueOnce({ ok: true, status: 200, data } as never)

afterEach(() => queryClient.clear())

it('fetches a fax without a machine, but not a fax in a machine of another PBX', async () => {
  mockResponse({ id: 1, extension: null })
  await expect(queryClient.fetchQuery(faxQuery(PBX, 1))).resolves.toMatchObject({ id: 1 })

  mockResponse({ id: 2, extension: { id: 30, name: 'Front desk' } })
  mockResponse({ count: 0, next: null, previous: null, results: [] })
  await expect(queryClient.fetchQuery(faxQuery(PBX, 2))).rejects.toMatchObject({ status: 404 })
})
