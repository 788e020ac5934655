import { QueryClient, QueryClientProvider, useQuery } from '@tanstack/react-query'
import { act, renderHook, waitFor } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import type { ReactNode } from 'react'
import { beforeEach, expect, it } from 'vitest'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { useInfiniteExtensions, usePbxLineExtensions, virtualFaxMachinesQuery } from './extensions'

type MockResponse = [status: number, data?: unknown]

/** Responses by URL, or by path for any query. Other requests get an empty page. */
const responses = new Map<string, MockResponse>()
const requests: string[] = []
const emptyPage = { count: 0, next: null, previous: null, results: [] }

Object.assign(getLegacyApiClient().getHttpTransport(), {
  get: async (address: string) => {
    requests.push(address)
    const [status, data = null] = responses.get(address) ??
      responses.get(address.split('?')[0] ?? '') ?? [200, emptyPage]
    return status === 200 ? { ok: true, status, headers: {}, data } : { ok: false, status, data }
  },
})

beforeEach(() => {
  responses.clear()
  requests.length = 0
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, sessionUser: { id: '12' } })
})

function renderQuery<Result>(hook: () => Result) {
  const client = new QueryClient()
  return renderHook(hook, {
    wrapper: ({ children }: { children: ReactNode }) => (
      <QueryClientProvider client={client}>{children}</QueryClientProvider>
    ),
  })
}

it('fetches extensions in pages', async () => {
  const next = 'https://api.vantri.example/extensions/?limit=100&offset=100'
  responses.set('/extensions/', [200, { ...emptyPage, next, results: [{ id: 1 }] }])
  const { result } = renderQuery(() => useInfiniteExtensions({ type: 'Line', search: 'An' }))
  await waitFor(() => expect(result.current.hasNextPage).toBe(true))
  responses.set('/extensions/', [200, { ...emptyPage, results: [{ id: 1 }, { id: 2 }] }])
  await act(() => result.current.fetchNextPage())
  await waitFor(() => expect(result.current.data).toEqual([{ id: 1 }, { id: 2 }]))
  expect(result.current.hasNextPage).toBe(false)
  expect(requests).toEqual([
    '/extensions/?pbx_id=7&offset=0&limit=100&type=ExtensionLine&search=An',
    '/extensions/?pbx_id=7&offset=99&limit=100&type=ExtensionLine&search=An',
  ])
})

it('requests the lines of all users, and does not retry after an error', async () => {
  responses.set('/extensions/select/', [503])
  const { result } = renderQuery(() => usePbxLineExtensions({ pbxId: 8, options: { retry: 3 } }))
  await waitFor(() => expect(result.current.isError).toBe(true))
  expect(requests).toEqual(['/extensions/select/?pbx_id=8&type=ExtensionLine&limit=999'])
})

it('finds fax machines among the extensions if their own list fails or is empty', async () => {
  const ownList = '/app/v1/pbxes/7/virtual-fax-machines/'
  const extensions = ['ExtensionVirtualFaxMachine', 'virtual-fax', 'virtual_fax'].map(
    type => `/app/v1/extensions/?pbx_id=7&type=${type}&limit=500`,
  )
  const fetchMachines = async () => {
    requests.length = 0
    const { result } = renderQuery(() => useQuery({ ...virtualFaxMachinesQuery(7), retry: false }))
    await waitFor(() => expect(result.current.isPending).toBe(false))
    return result.current
  }
  responses.set(ownList, [503])
  expect(await fetchMachines()).toMatchObject({ isError: true })
  expect(requests).toEqual([ownList, ...extensions])

  responses.set(extensions[1] ?? '', [200, { ...emptyPage, results: [{ id: 2 }] }])
  expect(await fetchMachines()).toMatchObject({ data: [{ id: 2 }] })
  expect(requests).toEqual([ownList, ...extensions.slice(0, 2)])

  responses.set(ownList, [200, { ...emptyPage, results: [{ id: 1 }] }])
  expect(await fetchMachines()).toMatchObject({ data: [{ id: 1 }] })
  expect(requests).toEqual([ownList])
})
