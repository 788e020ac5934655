import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act, renderHook, waitFor } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import type { ReactNode } from 'react'
import { beforeEach, expect, it } from 'vitest'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { storedCallerIdAtom, useLastOutboundPhoneNumber } from './use-last-outbound-phone-number'

const MAIN = { id: 1, pbx_id: 7, name: 'Main number', number: '+12025550101' }

let status = 200
const get = async () => (status === 200 ? { ok: true, status, data: MAIN } : { ok: false, status })
Object.assign(getLegacyApiClient().getHttpTransport(), { get })

beforeEach(() => {
  status = 200
})

function open(pbxId = 7) {
  getDefaultStore().set(userSessionDataAtom, { pbxId })
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  )
  return renderHook(useLastOutboundPhoneNumber, { wrapper }).result
}

it('keeps the selected number while the service is unavailable, until the number is deleted', async () => {
  const result = open()
  expect(result.current).toMatchObject([null, {}, true])
  status = 503
  act(() => result.current[1](MAIN))
  expect(result.current).toMatchObject([MAIN, {}, false])
  expect(open(8).current[0]).toBeNull()

  status = 200
  const elsewhere = open(8)
  await waitFor(() => expect(elsewhere.current).toMatchObject([null, {}, true]))
  status = 404
  const later = open()
  await waitFor(() => expect(later.current).toMatchObject([null, {}, true]))
})

it('waits for the response for a number that was stored without its PBX', async () => {
  const { id, name, number } = MAIN
  getDefaultStore().set(storedCallerIdAtom, { id, name, number })
  const result = open()
  expect(result.current).toMatchObject([null, {}, false])
  await waitFor(() => expect(result.current[0]).toEqual(MAIN))
})
