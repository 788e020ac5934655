import { QueryClientProvider } from '@tanstack/react-query'
import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, it } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { useCustomStatuses } from './use-custom-statuses'

it('is still loading before the first response, but not after a failure', async () => {
  const get = async () => ({ ok: false, status: 403, data: null })
  Object.assign(getGatewayTransport(), { get })
  const { result } = renderHook(
    () => useCustomStatuses(Object.assign(Object.create(null), { id: 7, uuid: 'pbx' })),
    {
      wrapper: ({ children }) => <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>,
    },
  )
  expect(result.current).toBeUndefined()
  await waitFor(() => expect(result.current).toEqual([]))
  act(() => void queryClient.refetchQueries())
  expect(result.current).toEqual([])
  queryClient.clear()
})
