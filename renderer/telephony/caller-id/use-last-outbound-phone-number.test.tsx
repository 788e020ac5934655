import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act, renderHook, waitFor } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import type { ReactNode } from 'react'
import { beforeEach, expect, it } from 'vitest'
import { getLegacyApiClient } from '@/core/session/legacy-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { useLastOutboundPhoneNumber } from './use-last-outbound-phone-number'

const MAIN = { id: 1, pbx_id: 7, name: 'Main number', number: '+12025550101' }

let isServiceUp = true
const get = async () => (isServiceUp ? { ok: true, status: 200, data: MAIN } : { ok: false, status: 503 })
Object.assign(getLegacyApiClient().getHttpTransport(), { get })

beforeEach(() => {
  isServiceUp = true
})

function open(pbxId = 7) {
  getDefaultStore().set(userSessionDataAtom, { pbxId })
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  )
  return renderHook(useLastOutboundPhoneNumber, { wrapper }).result
}

it('remembers the choice, and lets nobody replace it while it cannot be read', async () => {
  const result = open()
  expect(result.current).toMatchObject([null, {}, true])
  act(() => result.current[1](MAIN))
  expect(result.current[2]).toBe(false)
  await waitFor(() => expect(result.current[0]).toEqual(MAIN))

  isServiceUp = false
  expect(open().current).toMatchObject([null, {}, false])

  isServiceUp = true
  const elsewhere = open(8)
  await waitFor(() => expect(elsewhere.current[2]).toBe(true))
  expect(elsewhere.current[0]).toBeNull()
})
