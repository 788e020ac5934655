import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { SnippetsSettings } from './snippets-settings'

const HOURS = { id: 1, name: '#hours', body: 'We are open.', scope: 'pbx', pbx: { id: 7 } }
const transport = getLegacyApiClient().getHttpTransport()
const get = vi.spyOn(transport, 'get')
const post = vi.spyOn(transport, 'post')
const put = vi.spyOn(transport, 'put')
const createToast = vi.spyOn(appToaster, 'create')

beforeEach(() => {
  vi.clearAllMocks()
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  // Only rows in the visible area are rendered.
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(600)
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(1000)
  get.mockImplementation((async (path: string) => ({
    ok: true,
    status: 200,
    data: { count: 1, next: null, previous: null, results: path.includes('pbx_id=7') ? [HOURS] : [] },
  })) as never)
})
afterEach(() => queryClient.clear())

function renderSettings(pbxId = 7) {
  const router = createMemoryRouter([
    { path: '/', element: <SnippetsSettings pbxId={pbxId} /> },
    { path: '/calls', element: 'All calls' },
  ])
  const page = render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  return { ...page, router }
}

/** Delays the response to the next request until the returned function is called with it. */
function delayResponse(request: typeof post | typeof put): (respond: object) => void {
  let respond = (_response: object) => {}
  request.mockReturnValueOnce(new Promise(resolve => (respond = resolve)) as never)
  return response => respond(response)
}

function delayRejection(request: typeof post | typeof put, status: number): () => void {
  const respond = delayResponse(request)
  return () => respond({ ok: false, status, data: { message: 'Not now.' }, problem: 'SERVER_ERROR' })
}

const clickButton = (name: string) => userEvent.click(screen.getByRole('button', { name }))
const findField = (name: string) => screen.findByRole<HTMLInputElement>('textbox', { name })
async function addSnippet(name: string) {
  await clickButton('New')
  await userEvent.type(await findField('Shortcut'), name)
  await userEvent.type(await findField('Body'), `About ${name}`)
}

it('reopens a rejected snippet after the one that is being edited', async () => {
  renderSettings()
  await addSnippet('first')
  const rejectRequest = delayRejection(post, 503)
  await clickButton('Save')
  await addSnippet('second')
  rejectRequest()
  await waitFor(() =>
    expect(createToast).toHaveBeenCalledWith(expect.objectContaining({ title: 'Not now.' })),
  )
  expect((await findField('Shortcut')).value).toBe('second')
  await clickButton('Cancel')
  expect((await findField('Shortcut')).value).toBe('first')
  expect((await findField('Body')).value).toBe('About first')
  expect(screen.getByRole('alert').textContent).toBe('Not now.')
  await clickButton('Cancel')
  expect(screen.queryByRole('textbox')).toBeNull()
})

it('keeps a rejected snippet on its own PBX after the user has left the section, and asks before a reload', async () => {
  const isReloadConfirmed = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  const { unmount } = renderSettings()
  await addSnippet('first')
  const rejectRequest = delayRejection(post, 503)
  await clickButton('Save')
  await clickButton('New')
  unmount()
  rejectRequest()
  await waitFor(() => expect(createToast).toHaveBeenCalledOnce())
  expect(isReloadConfirmed()).toBe(true)
  const otherPage = renderSettings(8)
  expect(screen.queryByRole('textbox')).toBeNull()
  otherPage.unmount()
  renderSettings()
  expect((await findField('Shortcut')).value).toBe('first')
  await clickButton('Cancel')
  expect(screen.queryByRole('textbox')).toBeNull()
  expect(isReloadConfirmed()).toBe(false)
})

it('saves a snippet that a colleague has deleted as a new one', async () => {
  renderSettings()
  await userEvent.click(await screen.findByRole('button', { name: 'Edit snippet #hours' }))
  delayRejection(put, 404)()
  await clickButton('Save')
  expect(await screen.findByRole('heading', { name: 'New Snippet' })).toBeTruthy()
  post.mockResolvedValueOnce({ ok: true, status: 200, data: { ...HOURS, id: 2, pbx_id: 7 } } as never)
  await clickButton('Save')
  expect(post).toHaveBeenCalledWith(
    '/message-snippets/',
    { name: '#hours', body: 'We are open.', pbx_id: 7, message_group_id: null },
    undefined,
  )
  await waitFor(() => expect(screen.queryByRole('textbox')).toBeNull())
})

it('keeps the text that a colleague has changed while the user renamed the snippet', async () => {
  renderSettings()
  await userEvent.click(await screen.findByRole('button', { name: 'Edit snippet #hours' }))
  await userEvent.type(await findField('Shortcut'), '-2027')
  const changed = { ...HOURS, body: 'We are closed on Friday.' }
  get.mockResolvedValue({
    ok: true,
    status: 200,
    data: { count: 1, next: null, previous: null, results: [changed] },
  } as never)
  put.mockResolvedValueOnce({ ok: true, status: 200, data: { ...changed, pbx_id: 7 } } as never)
  await clickButton('Save')
  await waitFor(() => expect(put).toHaveBeenCalledOnce())
  expect(put.mock.lastCall?.[1]).toMatchObject({ name: '#hours-2027', body: changed.body, pbx_id: 7 })
})

it('opens a snippet with the change that is still being saved, and saves changes in their order', async () => {
  renderSettings()
  const edit = async (text: string) => {
    await userEvent.click(await screen.findByRole('button', { name: 'Edit snippet #hours' }))
    await userEvent.type(await findField('Body'), text)
    await clickButton('Save')
  }
  const respond = delayResponse(put)
  const rejectRequest = delayRejection(put, 503)
  await edit(' Always.')
  await edit(' Come in!')
  expect(put).toHaveBeenCalledOnce()
  respond({ ok: true, status: 200, data: { ...HOURS, pbx_id: 7 } })
  await waitFor(() => expect(put).toHaveBeenCalledTimes(2))
  expect(put.mock.lastCall?.[1]).toMatchObject({ body: 'We are open. Always. Come in!' })

  await userEvent.click(screen.getByRole('button', { name: 'Edit snippet #hours' }))
  rejectRequest()
  expect((await screen.findByRole('alert')).textContent).toBe('Not now.')
  expect((await findField('Body')).value).toBe('We are open. Always. Come in!')
  await clickButton('Cancel')
  expect(screen.queryByRole('textbox')).toBeNull()
})

it('asks for confirmation before the page of an unsaved snippet is left', async () => {
  const { router } = renderSettings()
  await addSnippet('first')
  const leave = () => act(() => router.navigate('/calls'))
  await leave()
  await clickButton('Stay on page')
  expect((await findField('Body')).value).toBe('About first')
  await clickButton('Cancel')
  await leave()
  expect(screen.getByText('All calls')).toBeTruthy()
})
