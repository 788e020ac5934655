import { QueryClientProvider } from '@tanstack/react-query'
import { act, renderHook, waitFor } from '@testing-library/react'
import { afterEach, expect, it } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { ContactSourceKind } from '@/core/formats/contact-sources'
import { contactSourcesQuery } from './contact-queries'
import { useSelectedContactSourceId } from './selected-source'

afterEach(() => queryClient.clear())

it('ignores a selected source that was deleted or belongs to another PBX', async () => {
  const setSources = (pbxId: number, ids: number[]) =>
    queryClient.setQueryData(
      contactSourcesQuery(pbxId).queryKey,
      ids.map(id => ({ id, name: 'Patients', source: ContactSourceKind.Curve })),
    )
  setSources(7, [1, 2])
  setSources(8, [1, 2])
  const { result, rerender } = renderHook(({ pbxId }) => useSelectedContactSourceId(pbxId), {
    initialProps: { pbxId: 7 },
    wrapper: ({ children }) => <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>,
  })
  act(() => result.current[1](2))
  expect(result.current[0]).toBe(2)
  rerender({ pbxId: 8 })
  expect(result.current[0]).toBeUndefined()
  rerender({ pbxId: 7 })
  expect(result.current[0]).toBe(2)
  setSources(7, [1])
  await waitFor(() => expect(result.current[0]).toBeUndefined())
})
