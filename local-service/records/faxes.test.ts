import { afterEach, beforeEach, expect, it } from 'vitest'
import type { FaxRecord } from '@/core/service/faxes'
import type { Page } from '../../renderer/core/service/pagination'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'
import faxes from './faxes'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const list = (query: string, username = 'anna'): Promise<Page<FaxRecord>> =>
  sendRequestAs(service, username, 'GET', `/faxes/?pbx_id=7&${query}`)

it('lists faxes by filter and page, and only for users of the PBX', async () => {
  const { results, count, next } = await list(
    'unread=true&direction=inbound&extension_id=1013&ordering=-id&limit=5',
  )
  expect(results).toHaveLength(5)
  for (const fax of results) {
    expect(fax).toMatchObject({
      read_at: null,
      direction: 'inbound',
      extension: { id: 1013, name: 'Billing fax' },
    })
  }
  const rest = await sendRequestAs(service, 'anna', 'GET', (next ?? '').slice(service.apiUrl.length))
  expect(rest.count).toBe(count)
  expect(rest.results[0].id).toBeLessThan(results.at(-1)?.id ?? 0)
  expect((await list('search=5550147')).count).toBeGreaterThan(0)
  expect((await list('', 'otto')).count).toBe(0)
  expect(await sendRequestAs(service, 'otto', 'GET', `/faxes/${results[0]?.id}/`)).toBe(404)
})

it('updates a fax and the counters after each action', async () => {
  const countUnread = async () => (await list('unread=true&limit=1')).count
  const before = await countUnread()
  const id = service.get(faxes).receive({ from: '+12025550177' })
  expect(await countUnread()).toBe(before + 1)
  expect(await sendRequestAs(service, 'anna', 'PUT', `/faxes/${id}/mark-as-read/`)).toEqual({
    message: expect.any(String),
    read_at: expect.stringMatching(/^\d{4}-/),
  })
  expect(await countUnread()).toBe(before)
  expect(
    await sendRequestAs(service, 'anna', 'PUT', `/faxes/${id}/move-to-virtual-fax/`, { extension_id: 1001 }),
  ).toBe(400)
  expect(
    await sendRequestAs(service, 'anna', 'PUT', `/faxes/${id}/move-to-virtual-fax/`, { extension_id: 1013 }),
  ).toBe(204)
  await sendRequestAs(service, 'anna', 'PUT', `/faxes/${id}/resend/`)
  expect(await sendRequestAs(service, 'anna', 'GET', `/faxes/${id}/`)).toMatchObject({
    status: 'pending',
    extension: { id: 1013 },
    from_phone_number: { phone_number: '+12025550177' },
  })
  expect(await sendRequestAs(service, 'anna', 'DELETE', `/faxes/${id}/`)).toBe(204)
  expect(await sendRequestAs(service, 'anna', 'GET', `/faxes/${id}/`)).toBe(404)
})

it('sends the uploaded file', async () => {
  const form = new FormData()
  const fields = { from_pbx_id: '7', from_phone_number: '+12025550101', to_phone_number: '+12025550188' }
  for (const [name, value] of Object.entries(fields)) form.append(name, value)
  const send = async () => {
    const headers = { Authorization: `Bearer ${service.accounts.signIn('anna').access}` }
    return (await fetch(`${service.apiUrl}/faxes/`, { method: 'POST', headers, body: form })).status
  }
  expect(await send()).toBe(400)
  form.append('files', new File(['%PDF-own'], 'letter.pdf', { type: 'application/pdf' }))
  expect(await send()).toBe(204)
  const { results } = await list('search=5550188&direction=outbound')
  expect(results).toMatchObject([{ status: 'pending', sent_at: null }])
  expect(await (await fetch(results[0]?.file_url ?? '')).text()).toBe('%PDF-own')
  service.get(faxes).finishAll('succeeded')
  expect(await sendRequestAs(service, 'anna', 'GET', `/faxes/${results[0]?.id}/`)).toMatchObject({
    status: 'succeeded',
  })
})

it('provides the documents and thumbnails', async () => {
  const fax: FaxRecord = await sendRequestAs(service, 'anna', 'GET', '/faxes/1/')
  const read = async (address: string | null) => Buffer.from(await (await fetch(address ?? '')).arrayBuffer())
  expect((await read(fax.file_url)).subarray(0, 5).toString()).toBe('%PDF-')
  expect((await read(fax.thumbnail_url)).subarray(1, 4).toString()).toBe('PNG')
})
