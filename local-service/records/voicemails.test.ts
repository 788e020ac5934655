import { afterEach, beforeEach, expect, it } from 'vitest'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'
import voicemails from './voicemails'

const OF_ANNA = 1001
const EMERGENCIES = 1020
const OF_MANAGEMENT = 1021

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

async function countUnread(username: string, boxId: number): Promise<number | undefined> {
  const { results } = await sendRequestAs(service, username, 'GET', '/extensions/?pbx_id=7&limit=999')
  return results.find(({ id }: { id: number }) => id === boxId)?.voicemail_status.unread_count
}

it('lists the voicemails of a user and of shared boxes, and links them to their calls', async () => {
  const list = (username: string, query = '') =>
    sendRequestAs(service, username, 'GET', `/voicemails/?pbx_id=7&ordering=-id&limit=1000&${query}`)
  const { results, count } = await list('anna')
  const boxes = new Set(results.map(({ extension_id }: { extension_id: number }) => extension_id))
  expect([OF_ANNA, EMERGENCIES, OF_MANAGEMENT].map(id => boxes.has(id))).toEqual([true, true, false])
  expect((await list('mia', `extension_id=${OF_MANAGEMENT}`)).count).toBeGreaterThan(0)
  expect((await list('anna', 'unread=true')).count).toBe(await countUnread('anna', OF_ANNA))
  expect((await list('anna', 'unread=all')).count).toBe(count)
  const call = await sendRequestAs(service, 'anna', 'GET', `/calls/${results[0].id}/`)
  expect(call).toMatchObject({ voicemail_id: results[0].id, from: { caller_id: results[0].caller_id_name } })
})

it('counts unread voicemails, and denies access to moved or deleted ones', async () => {
  const before = (await countUnread('anna', OF_ANNA)) ?? 0
  const id = service.get(voicemails).leave({ name: 'Sita Rai' })
  const path = `/voicemails/${id}/`
  expect(await countUnread('anna', OF_ANNA)).toBe(before + 1)
  await sendRequestAs(service, 'anna', 'PUT', `${path}mark-as-read/`)
  expect(await countUnread('anna', OF_ANNA)).toBe(before)
  await sendRequestAs(service, 'anna', 'PUT', `${path}mark-as-unread/`)
  expect(
    await sendRequestAs(service, 'anna', 'PUT', `${path}move-to-extension/`, { extension_id: OF_MANAGEMENT }),
  ).toBe(204)
  expect([
    await sendRequestAs(service, 'anna', 'GET', path),
    await sendRequestAs(service, 'otto', 'GET', path),
  ]).toEqual([403, 404])
  expect(await sendRequestAs(service, 'mia', 'GET', path)).toMatchObject({
    caller_id_name: 'Sita Rai',
    read_at: null,
  })
  expect([
    await sendRequestAs(service, 'mia', 'DELETE', path),
    await sendRequestAs(service, 'mia', 'GET', path),
  ]).toEqual([204, 410])
})
