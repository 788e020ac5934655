/*
 * Tests the settings page through its router: which section a URL opens, when the menu shows the
 * integrations, and how the block named in the hash is scrolled to and focused. `openSettings`
 * renders the page at a URL and returns the router for further navigation, while `addBlock`
 * inserts a block afterwards, like content that appears late. The session is set anew before each
 * test, so that roles from one test do not reach the next.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import type { UserRoles } from '@/core/service/users'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { experimentsAtom } from '@/core/settings/experiments'
import { SettingsPage } from './settings-page'

const scrollIntoView = vi.fn()

beforeEach(() => {
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  // On the prototype, the mock also serves elements that are created later. All tests share this
  // one function, so its calls are cleared for each test to count only its own.
  Element.prototype.scrollIntoView = scrollIntoView
  scrollIntoView.mockClear()
})

function openSettings(url: string) {
  // The section is optional, so '/settings' matches as well.
  const router = createMemoryRouter([{ path: 'settings/:setting?/*', element: <SettingsPage /> }], {
    initialEntries: [url],
  })
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  return router
}
const queryMenuEntry = (name: string) => screen.queryByRole('link', { name })

it('opens the profile by default, and other sections by their menu entry or URL', async () => {
  const router = openSettings('/settings')
  expect(queryMenuEntry('Profile')?.getAttribute('aria-current')).toBe('page')
  await userEvent.click(screen.getByRole('link', { name: 'Fax' }))
  expect(await screen.findByText('Enable Fax Cover Page')).toBeTruthy()
  expect(router.state.location.pathname).toBe('/settings/fax')
  // The route matches 'foo', but no section has that name. The fax settings must disappear, and no
  // menu entry may remain marked as current.
  await act(() => router.navigate('/settings/foo'))
  expect(screen.queryByText('Enable Fax Cover Page')).toBeNull()
  expect(screen.queryByRole('link', { current: 'page' })).toBeNull()
})

// Each row has a description, the experiment flag, the user's roles and the expected visibility.
// The flag is required even for staff; once it is on, a read-only role hides the entry unless the
// user is staff.
it.each<[string, boolean, Partial<UserRoles>, boolean]>([
  ['switched off', false, { is_staff: true }, false],
  ['switched on', true, {}, true],
  ['for a user with a read-only role', true, { roles: [{ name: 'user', type: 'Portal Limited' }] }, false],
  [
    'for staff with a read-only role',
    true,
    { is_staff: true, roles: [{ name: 'user', type: 'Portal Limited' }] },
    true,
  ],
])('shows the integrations in the menu, %s: %s', (_case, integrationsEnabled, userRoles, isShown) => {
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, userRoles: userRoles as UserRoles })
  // Changes only this flag and keeps the other experiments as they are.
  getDefaultStore().set(experimentsAtom, experiments => ({ ...experiments, integrationsEnabled }))
  openSettings('/settings')
  expect(Boolean(queryMenuEntry('Integrations Beta'))).toBe(isShown)
})

async function addBlock(id: string): Promise<HTMLElement> {
  const block = document.createElement('div')
  block.innerHTML = '<h3>Caller ID</h3>'
  block.id = id
  // The block is added outside the React root, so no render of the page announces it. The async
  // `act` lets the updates that follow the insertion finish before the test goes on.
  await act(async () => document.body.append(block))
  return block
}

it('focuses a block that is rendered late, and again when it is replaced', async () => {
  // The hash says 'callerId' while the block has the id 'caller-id', so the page has to match the
  // two spellings.
  openSettings('/settings/fax#callerId')
  const first = await addBlock('caller-id')
  expect(document.activeElement).toBe(first)
  // The inserted div has neither a role nor a name. The page must have made it a group that is
  // named after its heading.
  expect(screen.getByRole('group', { name: 'Caller ID' })).toBe(first)
  first.remove()
  // The hash has not changed since the first block was focused, yet the replacement must get the
  // focus as well.
  const second = await addBlock('caller-id')
  expect(document.activeElement).toBe(second)
  // The block is outside the rendered container, so the test removes it itself; a leftover could
  // be found by the next test.
  second.remove()
})

it('scrolls to the block, but keeps the focus where the user has moved it', async () => {
  openSettings('/settings/fax#caller-id')
  const otherLink = screen.getByRole('link', { name: 'Audio' })
  // The focus moves before the block exists. When the block appears, the page still scrolls to it
  // once, but taking the focus would interrupt the user.
  act(() => otherLink.focus())
  const block = await addBlock('caller-id')
  expect(scrollIntoView).toHaveBeenCalledOnce()
  expect(document.activeElement).toBe(otherLink)
  block.remove()
})
