import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { MemoryRouter } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AnnouncerRegion } from '@/core/announcements/announcer-region'
import { setApiEnvironment } from '@/core/platform/environment'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { setDoNotDisturb } from '@/core/settings/do-not-disturb'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { TopBanner } from './top-banner'

const line = { id: 31, uuid: 'e-31', number: '101', name: 'Anna', type: 'ExtensionLine' }
const sessionUser = { id: 1, first_name: 'anna', last_name: 'BELL' }
const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')
let pbxCount = 1

beforeEach(() => {
  pbxCount = 1
  get.mockImplementation(async () => ({
    ok: true,
    status: 200,
    data: JSON.parse(`{"count":${pbxCount},"results":[]}`),
  }))
  getDefaultStore().set(userSessionDataAtom, {
    pbxId: 7,
    sessionUser,
    currentUserExtension: line,
    agentStatusesEnabled: true,
  })
  changeAppSettings('webPhone', { isEnabled: true })
  changeAppSettings('callCenter', { isEnabled: false })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  act(() => setDoNotDisturb())
})

function renderBanner() {
  render(
    <QueryClientProvider client={new QueryClient()}>
      <MemoryRouter>
        <TopBanner />
        <AnnouncerRegion />
      </MemoryRouter>
    </QueryClientProvider>,
  )
}

const getOptionsButton = () => screen.queryByRole('button', { name: 'Do Not Disturb options' })
const getMenuItemTexts = () => screen.getAllByRole('menuitem').map(item => item.textContent)

it('switches do-not-disturb on and off, and announces each change', async () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 9, 13, 35), toFake: ['Date'] })
  renderBanner()
  const user = userEvent.setup()
  await user.click(screen.getByRole('button', { name: 'Receiving Calls' }))
  expect(document.querySelector('[aria-live=polite]')?.textContent).toBe('Do Not Disturb')
  await user.click(screen.getByRole('button', { name: 'Do Not Disturb' }))

  await user.click(screen.getByRole('button', { name: 'Do Not Disturb options' }))
  expect(getMenuItemTexts()).toHaveLength(5)
  await user.click(screen.getByRole('menuitem', { name: 'Do not disturb for 30 minutes' }))
  expect(document.activeElement).toBe(getOptionsButton())
  expect(screen.getByText(/^Until 2:05\sPM$/)).toBeDefined()

  await user.keyboard('{Enter}')
  expect(getMenuItemTexts()[0]).toBe('Turn off do not disturb')
  expect(getMenuItemTexts()).toHaveLength(6)
  await user.keyboard('{Enter}')
  expect(screen.getByRole('button', { name: 'Receiving Calls' })).toBeDefined()
})

it.each([
  ['the web phone is off', () => changeAppSettings('webPhone', { isEnabled: false })],
  ['agents have a queue status', () => changeAppSettings('callCenter', { isEnabled: true })],
])('hides do-not-disturb if %s', (_when, arrange) => {
  renderBanner()
  expect(getOptionsButton()).not.toBeNull()
  act(arrange)
  expect(getOptionsButton()).toBeNull()
})

it.each([
  ['a browser', {}, ['Open App', 'Download App']],
  ['the desktop app', { vantri: { invoke: async () => null } }, ["What's New"]],
])('has the right items for %s in the account menu', async (_where, globals, expected) => {
  for (const [name, value] of Object.entries(globals)) vi.stubGlobal(name, value)
  renderBanner()
  await userEvent.click(screen.getByRole('button', { name: 'Anna Bell' }))
  expect(getMenuItemTexts()).toEqual([
    'Settings',
    ...expected,
    'Give Feedback',
    'Help Center',
    'App status',
    'Log Out',
  ])
})

it('offers to switch the PBX to users with several', async () => {
  pbxCount = 2
  renderBanner()
  await userEvent.click(screen.getByRole('button', { name: 'Anna Bell' }))
  expect(await screen.findByRole('menuitem', { name: /^Switch PBX/ })).toBeDefined()
})

it.each([
  ['staging', 'Staging API Environment'],
  ['production_uk', undefined],
] as const)('shows for the service %s the text %s', (environment, text) => {
  setApiEnvironment(environment)
  renderBanner()
  expect(screen.queryByText(/API Environment/)?.textContent).toBe(text)
})
