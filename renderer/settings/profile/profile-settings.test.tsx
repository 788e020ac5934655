/*
 * Renders the whole profile page in a memory router and checks what users see before, without and
 * after an answer from the service. The session goes into the default jotai store and the app's
 * own query client is used, so both are shared between the tests. The cache is cleared after each
 * test, and tests that replace transport methods or globals restore them at their end.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { desktopLinkPreferenceAtom } from '@/core/desktop/app-links'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { ProfileSettings } from './profile-settings'

const anna = { id: 1, username: 'anna', first_name: 'Anna', last_name: '' }

function renderSettings(sessionUser: typeof anna | undefined) {
  // Must come before rendering, since the page takes the user from this atom. An undefined user
  // stands for a session in which the user is unknown.
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, sessionUser })
  const router = createMemoryRouter([{ path: '/', element: <ProfileSettings /> }])
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
}
const listBlocks = () => screen.getAllByRole('heading').map(heading => heading.textContent)

// Otherwise an account cached by one test would be shown in the next one instead of the data from
// the sign-in.
afterEach(() => queryClient.clear())

it('shows the data from the sign-in while the service does not respond', () => {
  renderSettings(anna)
  // The values are name, username and email. The empty last name must leave no trailing space, and
  // the missing email becomes a dash.
  expect(screen.getAllByRole('definition').map(value => value.textContent)).toEqual(['Anna', 'anna', '—'])
})

it.each([
  ['a browser', undefined, 'Desktop App'],
  ['the desktop app', { receive: () => () => {}, send: () => {} }, 'Vantri Data Region'],
])('shows the blocks for %s, even if the user is unknown', (_where, bridge, block) => {
  // This global makes the page behave as in a browser or as in the desktop app, so it has to be in
  // place before the render.
  vi.stubGlobal('vantri', bridge)
  renderSettings(undefined)
  // There is no heading for the user's own profile, because that block needs a user id.
  expect(listBlocks()).toEqual(['PBX Name', block, 'Dark Mode', 'Language', 'Need Help?'])
  expect(screen.queryByRole('button', { name: 'Edit profile' })).toBeNull()
  vi.unstubAllGlobals()
})

it('accepts settings that earlier versions have stored', () => {
  getDefaultStore().set(desktopLinkPreferenceAtom, { ignoreDesktopApp: true })
  // This code is not among the offered languages, so the search gives -1, which is raised to 0,
  // the index of automatic detection.
  changeAppSettings('language', { preferredLanguage: 'tlh' })
  renderSettings(anna)
  expect(screen.getByRole('button', { name: /^When I open a Vantri link/ }).textContent).toBe("Don't ask")
  expect(screen.getByText('Auto-detect (System Language)')).toBeTruthy()
})

it('shows an account without a name, and lets the user enter one', async () => {
  const data = { ...anna, first_name: null, last_name: null }
  const transport = getLegacyApiClient().getHttpTransport()
  vi.spyOn(transport, 'get').mockResolvedValue({ ok: true, status: 200, headers: {}, data } as never)
  renderSettings(anna)
  // The session still says 'Anna', so the dash shows that the null names from the service have
  // replaced it.
  await waitFor(() => expect(screen.getAllByRole('definition')[0]?.textContent).toBe('—'))
  await userEvent.click(screen.getByRole('button', { name: 'Edit profile' }))
  expect((await screen.findByRole<HTMLInputElement>('textbox', { name: /^First Name/ })).value).toBe('')
  vi.restoreAllMocks()
})

it('saves only the changed part of the name', async () => {
  const transport = getLegacyApiClient().getHttpTransport()
  // Loading and saving both get this answer. The form therefore starts with the last name 'Bell',
  // although the session has an empty one, and the typed text is appended to it.
  const succeed = async () => ({ ok: true, status: 200, headers: {}, data: { ...anna, last_name: 'Bell' } })
  vi.spyOn(transport, 'get').mockImplementation(succeed as never)
  const patch = vi.spyOn(transport, 'patch').mockImplementation(succeed as never)
  renderSettings(anna)
  await userEvent.click(screen.getByRole('button', { name: 'Edit profile' }))
  const field = await screen.findByRole('textbox', { name: /^Last Name/ })
  await userEvent.type(field, '-Moreau ')
  await userEvent.click(screen.getByRole('button', { name: 'Update Profile' }))
  await waitFor(() => expect(patch).toHaveBeenCalledOnce())
  // The typed value 'Bell-Moreau ' arrives without its trailing space, and the untouched first
  // name is absent.
  expect(patch.mock.lastCall?.[1]).toEqual({ last_name: 'Bell-Moreau' })
  vi.restoreAllMocks()
})
