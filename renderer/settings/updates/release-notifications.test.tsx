import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { mockShell } from '@/core/desktop/mock-shell'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { ReleaseNotificationsToggle } from './release-notifications-toggle'

const ERROR_RESPONSE = { ok: false, status: 503, data: {}, problem: 'SERVER_ERROR' }
const createResponse = (data: object = {}) => ({ ok: true, status: 200, data })
const createSubscriptionResponse = (status: string, channel = 'beta') =>
  createResponse({ subscriptions: [{ partner_id: 'vantri-voice', channel, status }] })

const transport = getGatewayTransport()
const get = vi.spyOn(transport, 'get')
const put = vi.spyOn(transport, 'put')
const remove = vi.spyOn(transport, 'delete')

beforeEach(() => {
  vi.clearAllMocks()
  getDefaultStore().set(userSessionDataAtom, { sessionUser: { id: 4, email: 'anna@smile.example' } })
  // After a switch to a channel with the same release, emails still depend on the channel of the build.
  mockShell({ responses: { 'channels:get-build-env': 'beta', 'channels:get-current': 'prod' } })
  vi.spyOn(console, 'warn').mockReturnValue()
})
afterEach(() => {
  queryClient.clear()
  vi.unstubAllGlobals()
})

const renderToggle = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <ReleaseNotificationsToggle />
    </QueryClientProvider>,
  )
const findSwitch = () =>
  screen.findByRole<HTMLInputElement>('switch', { name: 'Email me about new releases' })
const isOn = async () => (await findSwitch()).checked

it('subscribes to the emails for the channel of the build, and reverts if the service rejects that', async () => {
  get.mockResolvedValue(createSubscriptionResponse('suppressed') as never)
  renderToggle()
  expect(await isOn()).toBe(false)
  expect(screen.getByText(/^You previously unsubscribed/)).toBeTruthy()
  put.mockResolvedValueOnce(ERROR_RESPONSE as never)
  await userEvent.click(await findSwitch())
  expect(await screen.findByText(/^Couldn't update your notification setting/)).toBeTruthy()
  expect(await isOn()).toBe(false)

  put.mockResolvedValueOnce(createResponse() as never)
  await userEvent.click(await findSwitch())
  await waitFor(async () => expect(await isOn()).toBe(true))
  expect(screen.queryByText(/^Couldn't|^You previously/)).toBeNull()
  const edition = { partnerId: 'vantri-voice', channel: 'beta' }
  expect(put.mock.lastCall?.[1]).toEqual({ ...edition, endpoint: 'anna@smile.example', protocol: 'email' })

  remove.mockResolvedValueOnce(ERROR_RESPONSE as never)
  await userEvent.click(await findSwitch())
  expect(await screen.findByText(/^Couldn't update your notification setting/)).toBeTruthy()
  expect(await isOn()).toBe(true)
  expect(remove.mock.lastCall).toContainEqual(expect.objectContaining({ data: edition }))
})

it('offers a retry after three failed attempts to load the subscription', async () => {
  get.mockResolvedValue(ERROR_RESPONSE as never)
  renderToggle()
  const retryButton = await screen.findByRole('button', { name: 'Retry' }, { timeout: 3_000 })
  expect(get).toHaveBeenCalledTimes(3)
  get.mockResolvedValue(createSubscriptionResponse('confirmed') as never)
  await userEvent.click(retryButton)
  await waitFor(async () => expect(await isOn()).toBe(true))
})
