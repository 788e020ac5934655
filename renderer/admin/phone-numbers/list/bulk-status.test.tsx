import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { getLegacyApiClient } from '@/core/session/service-client'
import '@/core/texts/app-i18n'
import { RowSelectionStore } from '@/ui/list/row-selection'
import { PhoneNumberBulkStatusControls } from './bulk-status'

it('changes the numbers for which the dialog was opened, even if the next search deselects them', async () => {
  const sent: unknown[] = []
  Object.assign(getLegacyApiClient().getHttpTransport(), {
    post: async (_address: string, body: unknown) => {
      sent.push(body)
      return { ok: true, status: 200, data: { success_count: 1, errors: [] } }
    },
  })
  const selection = new RowSelectionStore<PhoneNumberRecord>()
  selection.replace([{ id: 5 } as PhoneNumberRecord])
  render(
    <QueryClientProvider client={queryClient}>
      <PhoneNumberBulkStatusControls selection={selection} statuses={[{ id: 2, name: 'Suspended' }]} />
    </QueryClientProvider>,
  )
  await userEvent.click(screen.getByRole('button', { name: 'Update Status' }))
  act(() => selection.replace([]))
  await userEvent.click(await screen.findByRole('combobox'))
  await userEvent.click(await screen.findByRole('option', { name: 'Suspended' }))
  await userEvent.click(screen.getByRole('button', { name: 'Apply' }))
  await waitFor(() => expect(sent).toEqual([{ phone_number_ids: [5], status_id: 2 }]))
})
