import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen } from '@testing-library/react'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { mockShell } from '@/core/desktop/mock-shell'
import { UpdateSettings } from './update-settings'

it('checks for updates once after the link of an email was opened, even if the user returns to the page', async () => {
  const { sent } = mockShell({ responses: { 'channels:get-available': [] } })
  const routes = [
    { path: '/settings/updates', element: <UpdateSettings /> },
    { path: '/calls', element: 'All calls' },
  ]
  const router = createMemoryRouter(routes, { initialEntries: ['/settings/updates?check'] })
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  await act(() => router.navigate('/calls'))
  await act(() => router.navigate(-1))
  expect(screen.getByText('Release Channel Switching')).toBeTruthy()
  expect(sent).toEqual([['updates:check']])
  queryClient.clear()
  vi.unstubAllGlobals()
})
