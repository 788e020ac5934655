import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { NewFaxDialog } from './new-fax-dialog'

it('says why no fax can be sent if the PBX has no phone numbers', async () => {
  const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')
  get.mockResolvedValue({ ok: true, status: 200, data: { results: [] } })
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  render(
    <QueryClientProvider client={queryClient}>
      <NewFaxDialog pbxId={7} open number={undefined} />
    </QueryClientProvider>,
  )
  await screen.findByText('No phone numbers found for this PBX')
  expect(screen.queryByRole('combobox', { name: 'From...' })).toBeNull()
  get.mockRestore()
  getDefaultStore().set(userSessionDataAtom, {})
})
