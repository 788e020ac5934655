import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { mockShell } from '@/core/desktop/mock-shell'
import { ChannelSwitcher } from './channel-switcher'

const createChannel = (name: string, displayName: string) => ({ name, displayName, risk: 'low' })

afterEach(() => {
  queryClient.clear()
  vi.unstubAllGlobals()
})

it('switches back from a channel with the same release, although the build still names the former channel', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const { sent } = mockShell({
    responses: {
      'channels:get-build-env': 'prod',
      'channels:get-current': 'beta',
      'channels:get-available': [createChannel('beta', 'Beta'), createChannel('prod', 'Production')],
      'channels:validate': { exists: true, version: '1.1.4' },
    },
  })
  render(
    <QueryClientProvider client={queryClient}>
      <ChannelSwitcher />
    </QueryClientProvider>,
  )
  expect(await screen.findByText('Current: Beta')).toBeTruthy()
  await userEvent.click(screen.getByRole('combobox', { name: 'Select a channel' }))
  await userEvent.click(await screen.findByRole('option', { name: 'Production' }))
  await userEvent.click(screen.getByRole('button', { name: 'Switch Channel' }))
  expect(await screen.findByRole('alertdialog', { name: 'Restart Required' })).toBeTruthy()
  await userEvent.click(screen.getByRole('button', { name: 'Cancel' }))
  expect(sent).toEqual([['updates:block'], ['updates:unblock']])
})
