/*
 * Renders the user dialogs with a replaced HTTP transport and checks the request bodies that they
 * send. `get` answers from `responseData`, which is rebuilt before each test, and a test changes
 * single entries to simulate failures or changes on the service. `patch` records the bodies, which
 * `getSentBody` reads once a save has arrived. The dialogs share the app's query client, so its
 * cache is cleared after each test.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { ReactElement } from 'react'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import '@/core/texts/app-i18n'
import { userAccountQuery } from '../users-queries'
import { EditPbxMembershipDialog } from './edit-membership-dialog'
import { EditUserDialog } from './edit-user-dialog'
import { NewUserDialog } from './new-user-dialog'

/**
 * Has no `user_groups`, so the user's groups must be found through the list of groups.
 */
const membership = { id: 1, pbx_id: 7, pbx_name: 'Dental', pin: 1234, fax_title: 'Desk' }
/**
 * "Fax clerk" stands for none of the selectable roles, which makes it an unlisted role.
 */
const account = {
  id: 5,
  username: 'omar',
  email: 'omar@office.example',
  first_name: 'Omar',
  last_name: 'Haddad',
  role: 'Fax clerk',
  is_staff: false,
  is_superuser: false,
  pbx_users: [membership],
}
const group = (id: number, name: string, users: number[], is_message_group = false) => ({
  id,
  name,
  users,
  is_message_group,
})
/**
 * User 5 belongs to groups 1 and 3, where 3 is a message group. Group 2 has only user 6.
 */
const groups = [group(1, 'Front desk', [5]), group(2, 'Recalls', [6]), group(3, 'Texts', [5], true)]

/**
 * `get` recognizes this object by identity, so tests must assign it itself and not a copy.
 */
const FAILURE = { ok: false, status: 429, problem: 'CLIENT_ERROR', data: null }

/** The data of the responses, by the end of the request's path. */
let responseData: Record<string, unknown>
/**
 * The parameters are declared only so that the recorded calls have a typed body.
 */
const patch = vi.fn(async (_path: string, _body: unknown) => ({ ok: true, status: 200, data: {} }))
const get = async (address: string) => {
  // Without the query string, paging and search parameters don't affect which response is chosen.
  const path = address.split('?')[0] ?? ''
  // The first matching entry wins, so no key may be the end of another path that needs a different
  // response. A path without an entry succeeds with undefined data.
  const data = Object.entries(responseData).find(([end]) => path.endsWith(end))?.[1]
  return data === FAILURE ? FAILURE : { ok: true, status: 200, data }
}
Object.assign(getLegacyApiClient().getHttpTransport(), { get, patch })

beforeEach(() => {
  // Forgets the recorded calls but keeps the implementation. Otherwise `getSentBody` could return
  // the body of an earlier test.
  patch.mockClear()
  // A new object for each test, so replaced entries don't carry over.
  responseData = {
    '/users/5/': account,
    '/users/5/roles/': { roles: [{ name: 'clerk', type: 'Fax clerk' }] },
    '/v1/roles/': [{ id: 3, name: 'admin', type: 'Administrator' }],
    '/user-groups/': { count: 3, next: null, results: groups },
    '/phone-numbers/': { count: 0, next: null, results: [] },
  }
})
afterEach(() => queryClient.clear())

/**
 * Uses the same query client that the tests write to, so a cache change reaches the rendered
 * dialog.
 */
function renderInRouter(element: ReactElement) {
  const router = createMemoryRouter([{ path: '/', element }])
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
}
const field = (name: string) => screen.findByRole<HTMLInputElement>('textbox', { name })
const clickButton = async (name: string) => userEvent.click(await screen.findByRole('button', { name }))
/**
 * Saving is asynchronous, so this waits for the request before it reads the second argument, the
 * body.
 */
const getSentBody = async () => {
  await waitFor(() => expect(patch).toHaveBeenCalled())
  return patch.mock.lastCall?.[1]
}

it('sends only the changed fields after a refetch, and keeps an unknown role', async () => {
  renderInRouter(<EditUserDialog userId={5} open onClose={() => {}} />)
  await userEvent.type(await field('First Name'), ' B.')
  expect(screen.getByRole('combobox', { name: 'Role' }).textContent).toBe('Fax clerk')
  // Stands in for a refetch that brings a new last name while the first name is being edited.
  act(
    () =>
      void queryClient.setQueryData(
        userAccountQuery(5).queryKey,
        known => known && { ...known, last_name: 'Rao' },
      ),
  )
  // The untouched field must follow the new data, while the edited one keeps what was typed.
  await waitFor(async () => expect((await field('Last Name')).value).toBe('Rao'))
  expect((await field('First Name')).value).toBe('Omar B.')
  await clickButton('Save Changes')
  // "Rao" came from the service and is not an edit, so it must not be sent.
  expect(await getSentBody()).toEqual({ first_name: 'Omar B.' })
})

it('renames a user whose roles cannot be loaded, and sends no role', async () => {
  responseData['/users/5/roles/'] = FAILURE
  renderInRouter(<EditUserDialog userId={5} open onClose={() => {}} />)
  // Waits until the failure is shown, so the save below happens without loaded roles.
  expect(await screen.findByRole('button', { name: 'Try again' })).toBeDefined()
  await userEvent.type(await field('First Name'), ' B.')
  await clickButton('Save Changes')
  expect(await getSentBody()).toEqual({ first_name: 'Omar B.' })
})

it('closes the form for a new user although the response is empty', async () => {
  responseData['/pbxes/7/users/'] = []
  // A success without data, so there is no id to report.
  const post = vi.fn(async () => ({ ok: true, status: 201, data: null }))
  Object.assign(getLegacyApiClient().getHttpTransport(), { post })
  const onClose = vi.fn()
  const onCreated = vi.fn()
  renderInRouter(<NewUserDialog pbxId={7} open onClose={onClose} onCreated={onCreated} />)
  await userEvent.type(await field('First Name'), 'Ida')
  await userEvent.type(await field('Last Name'), 'Berg')
  // The only role available is "Administrator", so the form has no default role and is submitted
  // without one.
  await userEvent.type(await field('Username'), 'ida.berg')
  await clickButton('Create User')
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce())
  expect(post).toHaveBeenCalledOnce()
  expect(onCreated).not.toHaveBeenCalled()
})

it('clears a PIN, and keeps the groups if the response lacks them', async () => {
  renderInRouter(<EditPbxMembershipDialog userId={5} pbxId={7} open onClose={() => {}} />)
  // The emptied input holds an empty string, which must be sent as null, not as 0 and not left
  // out.
  await userEvent.clear(await field('PIN'))
  await clickButton('Save Changes')
  expect(await getSentBody()).toEqual({ pin: null })
})

it('adds a group to the current groups of the user, including message groups', async () => {
  renderInRouter(<EditPbxMembershipDialog userId={5} pbxId={7} open onClose={() => {}} />)
  await userEvent.click(await screen.findByRole('option', { name: 'Recalls', selected: false }))
  expect(screen.getByRole('option', { name: 'Front desk', selected: true })).toBeTruthy()
  // Another administrator has added the user to a group meanwhile.
  const results = [...groups, group(4, 'Night shift', [5])]
  // Replaced after the dialog has loaded, so group 4 can only be in the sent body if the groups
  // are fetched again on saving.
  responseData['/user-groups/'] = { count: 4, next: null, results }
  await clickButton('Save Changes')
  // The current groups come first, with 1 and 4 before the message group 3. The newly selected 2
  // is appended.
  expect(await getSentBody()).toEqual({ user_groups: [1, 4, 3, 2] })
})

it('disables the groups while the list of groups is incomplete', async () => {
  // Only 3 of the 1200 reported groups arrive, so the user's membership in the others is unknown.
  responseData['/user-groups/'] = { count: 1200, next: null, results: groups }
  renderInRouter(<EditPbxMembershipDialog userId={5} pbxId={7} open onClose={() => {}} />)
  const recalls = await screen.findByRole('option', { name: 'Recalls' })
  expect(recalls.getAttribute('aria-disabled')).toBe('true')
})
