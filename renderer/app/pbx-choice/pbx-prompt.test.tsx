import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import type { ApiResponse } from '@/core/http/api-response'
import { setAppSessionJwts } from '@/core/session/auth-state'
import { getLegacyApiClient } from '@/core/session/service-client'
import '@/core/texts/app-i18n'
import { ConfirmModal } from '@/ui/dialog/confirm-modal'
import { PbxPrompt } from './pbx-prompt'

const PBXS = [
  { id: 7, name: 'Bright Smile Dental' },
  { id: 8, name: 'Müller Orthodontics' },
  { id: 9, name: 'Hotel Seeblick' },
]
const onReady = vi.fn()
const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')

/** The number of PBXs that the service returns, and the status codes of its responses. */
let service: { count: number; listStatus: number; recordStatus: number }

beforeEach(() => {
  vi.clearAllMocks()
  vi.spyOn(console, 'log').mockImplementation(() => {})
  service = { count: 3, listStatus: 200, recordStatus: 200 }
  get.mockImplementation(async path => createResponse(path))
  setAppSessionJwts({ access_token: `.${btoa(JSON.stringify({ id: 1 }))}.`, refresh_token: 'r' })
})

afterEach(() => {
  setAppSessionJwts(undefined)
})

function createResponse<Body>(path: string): ApiResponse<Body> {
  const isList = path.startsWith('/app/v1/pbxes/?')
  const status = isList ? service.listStatus : /pbxes\/\d/.test(path) ? service.recordStatus : 200
  if (status !== 200) return { ok: false, status, data: null, problem: 'SERVER_ERROR' }
  const results = isList ? PBXS.slice(0, service.count) : []
  const data = { ...PBXS[0], features: {}, count: results.length, next: null, previous: null, results }
  return { ok: true, status, data: JSON.parse(JSON.stringify(data)), headers: {} }
}

function renderPrompt() {
  const client = new QueryClient()
  render(
    <QueryClientProvider client={client}>
      <PbxPrompt onReady={onReady} onBackButtonPressed={() => {}} />
      <ConfirmModal />
    </QueryClientProvider>,
  )
}

it('selects the only PBX automatically', async () => {
  service.count = 1
  renderPrompt()
  await waitFor(() => expect(onReady).toHaveBeenCalledOnce())
  expect(localStorage.getItem('recent-pbxs:production:1')).toContain('Bright Smile Dental')
})

it.each([500, 403])(
  'returns to the list if loading the PBX fails with %i, and accepts the same PBX again',
  async status => {
    service.recordStatus = status
    renderPrompt()
    const user = userEvent.setup()
    await user.click(await screen.findByRole('option', { name: 'Bright Smile Dental' }))
    expect((await screen.findByRole('alert')).textContent).toContain('Whoops! Something went wrong.')
    expect(onReady).not.toHaveBeenCalled()

    service.recordStatus = 200
    await user.click(screen.getByRole('option', { name: 'Bright Smile Dental' }))
    await waitFor(() => expect(onReady).toHaveBeenCalledOnce())
    expect(screen.getByRole('status').textContent).toBe('Logging you in...')
  },
)

it('keeps the PBX during a call in another tab', async () => {
  const held = [{ name: 'vantri-call other-tab a open' }]
  Object.defineProperty(navigator, 'locks', { configurable: true, value: { query: async () => ({ held }) } })
  renderPrompt()
  await userEvent.click(await screen.findByRole('option', { name: 'Müller Orthodontics' }))
  expect((await screen.findByRole('alert')).textContent).toMatch(/^Please end your current call/)
  expect(get).not.toHaveBeenCalledWith('/app/v1/pbxes/8/', undefined, undefined)
  held.pop()
  await userEvent.click(screen.getByRole('option', { name: 'Müller Orthodontics' }))
  await waitFor(() => expect(onReady).toHaveBeenCalledOnce())
  Reflect.deleteProperty(navigator, 'locks')
})

it('asks before the selection discards unsaved changes in another tab', async () => {
  const held = [{ name: 'vantri-unsaved other-tab' }]
  Object.defineProperty(navigator, 'locks', { configurable: true, value: { query: async () => ({ held }) } })
  onTestFinished(() => void Reflect.deleteProperty(navigator, 'locks'))
  renderPrompt()
  const user = userEvent.setup()
  const selectPbx = async () => user.click(await screen.findByText('Müller Orthodontics'))
  await selectPbx()
  await user.click(await screen.findByRole('button', { name: 'Stay on page' }))
  expect(get).not.toHaveBeenCalledWith('/app/v1/pbxes/8/', undefined, undefined)
  await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
  await selectPbx()
  await user.click(await screen.findByRole('button', { name: 'Discard changes' }))
  await waitFor(() => expect(onReady).toHaveBeenCalledOnce())
})

it('shows the number of the support to a user without a PBX', async () => {
  service.count = 0
  renderPrompt()
  const call = await screen.findByRole<HTMLAnchorElement>('link', { name: 'Call support (555) 010-0199' })
  expect(call.href).toBe('tel:+15550100199')
  expect(screen.queryByRole('listbox')).toBeNull()
})

it('requests the list once, and again after "Try again"', async () => {
  service.listStatus = 503
  renderPrompt()
  const retry = await screen.findByRole('button', { name: 'Try again' })
  expect(get).toHaveBeenCalledOnce()
  service.listStatus = 200
  await userEvent.click(retry)
  expect(await screen.findAllByRole('option')).toHaveLength(3)
})

it('works with the keyboard alone', async () => {
  renderPrompt()
  const list = await screen.findByRole('listbox', { name: 'Select your PBX' })
  expect(document.activeElement).toBe(list)
  const user = userEvent.setup()
  const focusedTexts: unknown[] = []
  for (const key of ['ArrowUp', 'ArrowDown', 'ArrowDown', 'End', 'Home', 'ArrowDown']) {
    await user.keyboard(`{${key}}`)
    focusedTexts.push(document.activeElement?.textContent)
  }
  const [first, second, third] = PBXS.map(pbx => pbx.name)
  expect(focusedTexts).toEqual([third, first, second, third, first, second])
  await user.keyboard('{Enter}')
  await waitFor(() => expect(onReady).toHaveBeenCalledOnce())
  expect(get).toHaveBeenCalledWith('/app/v1/pbxes/8/', undefined, undefined)
})
