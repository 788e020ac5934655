import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { MapPin } from 'lucide-react'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { refetchOwnMessageGroups } from '@/inbox/texts/message-groups'
import { getAdminReturnTo } from '../administration/admin-return'
import { MainNavigation } from './main-navigation'
import { NavigationItem } from './parts/navigation-item'

/** Unread items on the PBX, as the service returns them. */
const unread = { voicemails: [3, undefined, 2], threads: [1000, 0], faxes: 0 }
const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')

beforeEach(() => {
  get.mockReset()
  get.mockImplementation(async address => ({ ok: true, status: 200, data: createResponseData(address) }))
})
afterEach(() => {
  vi.unstubAllGlobals()
  queryClient.clear()
  getDefaultStore().set(userSessionDataAtom, {})
})

function createResponseData(address: string) {
  if (address.startsWith('/faxes/')) return { count: unread.faxes, results: [] }
  if (address.startsWith('/message-groups/')) {
    return { results: unread.threads.map(unread_indicator_count => ({ unread_indicator_count })) }
  }
  const createBox = (unread_count: number | undefined, id: number) =>
    unread_count === undefined ? { id } : { id, voicemail_status: { unread_count } }
  return { results: unread.voicemails.map(createBox) }
}

interface SessionOptions {
  role?: string
  type?: string
  industry_type?: string
  agentStatusesEnabled?: boolean
  show_texting?: boolean
}

function renderNavigation(path: string, options: SessionOptions = {}) {
  const { role = 'user', type = '', industry_type = 'dental', show_texting = true, ...session } = options
  const text = JSON.stringify({
    ...session,
    pbxId: 7,
    pbx: { id: 7, industry_type, features: { show_texting } },
    userRoles: { roles: [{ name: role, type }], is_staff: false, is_superuser: false },
  })
  getDefaultStore().set(userSessionDataAtom, JSON.parse(text))
  const router = createMemoryRouter([{ path: '*', element: <MainNavigation /> }], { initialEntries: [path] })
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  return () => router.state.location.pathname
}

const SECTIONS = ['Calls', 'Missed Calls', 'Voicemail', 'Text', 'Fax', 'Contacts', 'Web Phone']
const FOOTER_BUTTONS = ['Collapse', '']

const getButtonTexts = () => screen.getAllByRole('button').map(button => button.textContent)
const clickButton = (name: string | RegExp) => userEvent.click(screen.getByRole('button', { name }))

it.each<[SessionOptions, string[]]>([
  [{}, [...SECTIONS, ...FOOTER_BUTTONS]],
  [{ show_texting: false }, [...SECTIONS.filter(name => name !== 'Text'), ...FOOTER_BUTTONS]],
  [{ industry_type: 'hospitality' }, ['Hotels', ...SECTIONS, ...FOOTER_BUTTONS]],
  [{ role: 'admin' }, [...SECTIONS, 'Reporting', 'Admin', ...FOOTER_BUTTONS]],
])('shows to %o the entries %s', (options, entries) => {
  unread.voicemails = []
  unread.threads = []
  renderNavigation('/calls', options)
  expect(getButtonTexts()).toEqual(entries)
})

it.each([
  ['/', 'Calls'],
  ['/calls/42', 'Calls'],
  ['/missed-calls', 'Missed Calls'],
  ['/settings/profile', 'Settings'],
  ['/callsign', undefined],
])('marks the section of %s: %s', (path, section) => {
  renderNavigation(path)
  const current = screen.queryAllByRole('button', { current: 'page' })
  expect(current.map(button => button.getAttribute('aria-label') ?? button.textContent)).toEqual(
    section ? [section] : [],
  )
})

it('shows the numbers of unread items, and refetches them when they may have changed', async () => {
  Object.assign(unread, { voicemails: [3, undefined, 2], threads: [1000, 0], faxes: 0 })
  renderNavigation('/calls')
  await screen.findByRole('button', { name: 'Voicemail, 5 new' })
  await screen.findByRole('button', { name: 'Text, 999+ new' })
  expect(screen.getByRole('button', { name: 'Fax' }).textContent).toBe('Fax')
  expect(get).toHaveBeenCalledTimes(3)

  Object.assign(unread, { voicemails: [1], threads: [999] })
  refetchOwnMessageGroups(7)
  await screen.findByRole('button', { name: 'Text, 999 new' })
  unread.threads = [1]
  refetchOwnMessageGroups(7)
  await screen.findByRole('button', { name: 'Text, 1 new' })
  await clickButton(/Voicemail/)
  await screen.findByRole('button', { name: 'Voicemail, 1 new' })
  expect(get).toHaveBeenCalledTimes(6)
})

it('collapses and expands, keeps the focus on the button, and stores the choice', async () => {
  renderNavigation('/calls')
  await clickButton('Collapse')
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Expand' }))
  expect(JSON.parse(localStorage.getItem('sitenav') ?? '')).toEqual({ isUserCollapsed: true })
  expect(screen.getByRole('button', { name: 'Calls' }).textContent).toBe('')
  await userEvent.keyboard('{Enter}')
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Collapse' }))
  expect(localStorage.getItem('sitenav')).toBe('{}')
})

it('shows icons only in a narrow window until it is expanded, and leaves the stored choice alone', async () => {
  vi.stubGlobal('innerWidth', 639)
  localStorage.removeItem('sitenav')
  renderNavigation('/calls')
  await clickButton('Expand')
  expect(screen.getByRole('button', { name: 'Calls' }).textContent).toBe('Calls')
  await clickButton('Collapse')
  expect(localStorage.getItem('sitenav')).toBeNull()

  vi.stubGlobal('innerWidth', 640)
  act(() => void window.dispatchEvent(new Event('resize')))
  expect(screen.getByRole('button', { name: 'Calls' }).textContent).toBe('Calls')
})

it.each([{ role: 'admin' }, { role: 'manager', type: 'Senior Administrator' }])(
  'opens a group below its title, without leaving the page, as %o',
  async options => {
    const getPath = renderNavigation('/calls', { ...options, agentStatusesEnabled: true })
    await clickButton('Reporting')
    expect(getPath()).toBe('/calls')
    const group = screen.getByRole('button', { name: 'Reporting', expanded: true })
    const pages = document.getElementById(group.getAttribute('aria-controls') ?? '')
    expect(within(pages ?? group).getAllByRole('button')).toHaveLength(6)
    await clickButton('Event Log')
    expect(getPath()).toBe('/reporting/event-log')
    expect(screen.getByRole('button', { current: 'page' }).textContent).toBe('Event Log')
    await clickButton('Reporting')
    expect(pages?.childElementCount).toBe(0)
  },
)

it('opens a group beside the icons, and returns the focus', async () => {
  localStorage.setItem('sitenav', '{"isUserCollapsed":true}')
  window.dispatchEvent(new StorageEvent('storage', { key: 'sitenav' }))
  const getPath = renderNavigation('/calls', { role: 'admin' })
  const group = screen.getByRole('button', { name: 'Reporting' })
  await clickButton('Reporting')
  await expect.poll(() => document.activeElement?.textContent).toBe('Inbound Answer Rate')
  await userEvent.keyboard('{Escape}')
  expect(screen.queryByRole('button', { name: 'Inbound Answer Rate' })).toBeNull()
  expect(document.activeElement).toBe(group)
  await clickButton('Reporting')
  await clickButton('Number Comparison')
  expect(getPath()).toBe('/reporting/number-comparison')
  expect(document.activeElement).toBe(group)
})

it('stores the page from which the administration was opened', async () => {
  renderNavigation('/calls?unread=true', { role: 'admin' })
  await clickButton('Admin')
  await clickButton('Admin')
  expect(getAdminReturnTo()).toBe('/calls?unread=true')
})

it('shows badges on new and beta entries, and more content after them', () => {
  const entry = { id: '/x', title: 'Maps', icon: MapPin, isSelected: false, onClick: () => {} } as const
  const badges = { isBeta: true, isNew: true, postfixContent: '!' }
  render(<NavigationItem {...entry} {...badges} isCollapsed={false} />)
  expect(screen.getByRole('button').textContent).toBe('MapsBetaNew!')
})
