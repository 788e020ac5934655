import { QueryClientProvider } from '@tanstack/react-query'
import { act, renderHook, waitFor } from '@testing-library/react'
import type { PropsWithChildren } from 'react'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { createFaxDocuments } from './documents'
import { useSendFax } from './send-fax'

const wrapper = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
)

it('makes the browser ask before the page closes while a fax is being sent', async () => {
  const http = getLegacyApiClient().getHttpTransport()
  const canCloseSilently = vi.fn(() => window.dispatchEvent(new Event('beforeunload', { cancelable: true })))
  vi.spyOn(http, 'get').mockResolvedValue({ ok: true, status: 200, data: { results: [] } } as never)
  vi.spyOn(http, 'post').mockImplementation(async () => {
    canCloseSilently()
    return { ok: false, status: 400, data: null, problem: 'CLIENT_ERROR' }
  })
  const onError = vi.fn()
  const { result } = renderHook(() => useSendFax({ onSuccess: vi.fn(), onError }), { wrapper })
  act(() =>
    result.current.send({
      pbxId: 7,
      fromNumber: '(202) 555-0101',
      toNumber: '(202) 555-0147',
      documents: createFaxDocuments([new File(['x'], 'referral.txt')]),
      coverNote: undefined,
      emails: [],
    }),
  )
  await waitFor(() => expect(onError).toHaveBeenCalled())
  expect(canCloseSilently).toHaveReturnedWith(false)
  expect(canCloseSilently()).toBe(true)
})
