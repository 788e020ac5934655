import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, it, vi } from 'vitest'
import { getApiEnvironment } from '@/core/platform/environment'
import { setAppSessionJwts } from '@/core/session/auth-state'
import { LoginLayout } from './login-layout'
// Loaded in advance, so that the tests don't wait for it.
import './region-selector'

const reload = vi.fn()

afterEach(() => {
  setAppSessionJwts(undefined)
  vi.unstubAllGlobals()
})

function renderLayout(environment: string, buildEnv?: string) {
  localStorage.setItem('api-environment', environment)
  vi.stubGlobal('fetch', vi.fn().mockRejectedValue(new Error('offline')))
  // Replaces the whole object, so that a reload is counted instead of carried out.
  vi.stubGlobal('location', { ...location, reload })
  if (buildEnv) {
    vi.stubGlobal('vantri', {
      invoke: async () => null,
      getPartnerId: async () => null,
      channels: { getBuildEnv: async () => buildEnv },
    })
  }
  render(<LoginLayout>Card</LoginLayout>)
}

it('switches to the service of another region, and clears the session', async () => {
  renderLayout('staging', 'beta')
  const selectRegion = async (region: string) => {
    await userEvent.click(await screen.findByRole('button', { name: 'US' }))
    await userEvent.click(await screen.findByRole('menuitem', { name: region }))
  }
  // Staging belongs to no region, so the button shows the first one, US. Choosing that region
  // again counts as no change: the environment stays "staging" and nothing reloads.
  await selectRegion('United States')
  expect([getApiEnvironment(), reload.mock.calls.length]).toEqual(['staging', 0])
  localStorage.setItem('authData', '{"session":{}}')
  await selectRegion('United Kingdom')
  expect([getApiEnvironment(), localStorage.getItem('authData')]).toEqual(['production_uk', '{}'])
  expect(reload).toHaveBeenCalledOnce()
})

it.each([
  ['beta', true],
  ['prod', false],
  ['dev', false],
])('shows the channel of a build for %s: %s', async (channel, isNamed) => {
  renderLayout('production_uk', channel)
  await screen.findByRole('button', { name: 'UK' })
  // Lets pending promises settle, so that a badge that should be absent had its chance to appear.
  await act(async () => {})
  expect(screen.queryByText(channel) !== null).toBe(isNamed)
})

it('offers no region to signed-in users', async () => {
  // The session must exist before the first render, and `afterEach` removes it for the next test.
  setAppSessionJwts({ access_token: 'a', refresh_token: 'b' })
  renderLayout('production', 'beta')
  // Once the badge is there, the desktop bridge has answered, so the missing button isn't just a
  // matter of waiting for it.
  await screen.findByText('beta')
  expect(screen.queryByRole('button', { name: 'US' })).toBeNull()
})
