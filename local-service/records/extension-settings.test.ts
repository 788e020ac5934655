import { afterEach, beforeEach, expect, it } from 'vitest'
import type { Extension } from '@/core/service/extensions'
import type { Page } from '../../renderer/core/service/pagination'
import { CLINICS_PBX_ID, DENTAL_PBX_ID, HARBOR_NORTH_PBX_ID, SWITCHBOARD_EXTENSION_IDS } from '../seed'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'
import extensionSettings from './extension-settings'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const list = async (query: string, pbxId = DENTAL_PBX_ID, username = 'anna'): Promise<string[]> => {
  const address = `/app/v1/extensions/?pbx_id=${pbxId}&${query}`
  const page: Page<Extension> = await sendRequestAs(service, username, 'GET', address)
  return page.results.map(({ name }) => name)
}

it('finds extensions of several users, and sorts them by related records', async () => {
  expect(await list('assigned_user_id=1&assigned_user_id=3&ordering=-assigned_profile__name')).toEqual([
    'Mia Hart',
    'Anna Peeters',
  ])
  expect(await sendRequestAs(service, 'anna', 'GET', '/app/v1/extensions/?assigned_user_id=1,3')).toBe(400)
})

it('checks the permissions of each role', async () => {
  const lines = `/app/v1/pbxes/${HARBOR_NORTH_PBX_ID}/extension-lines/`
  const groups = `/app/v1/pbxes/${HARBOR_NORTH_PBX_ID}/ring-groups/`
  const newLine = { type: 'ExtensionLine', name: 'Recall desk', number: '20' }
  expect(await sendRequestAs(service, 'adam', 'POST', lines, newLine)).toBe(403)
  expect(await sendRequestAs(service, 'uma', 'POST', groups, { name: 'All', number: '30' })).toBe(403)

  const { id } = await sendRequestAs(service, 'flora', 'POST', lines, newLine)
  expect(await sendRequestAs(service, 'adam', 'POST', groups, { name: 'All', number: '20' })).toBe(400)
  const group = await sendRequestAs(service, 'adam', 'POST', groups, {
    name: 'All',
    number: '30',
    members: [id],
  })
  expect(group.ring_group_members).toEqual([id])
  expect(await sendRequestAs(service, 'adam', 'DELETE', `/app/v1/extensions/${id}/`)).toBe(403)
  await sendRequestAs(service, 'flora', 'DELETE', `/app/v1/extensions/${id}/`)
  expect(
    (await sendRequestAs(service, 'adam', 'GET', `/app/v1/extensions/${group.id}/`)).ring_group_members,
  ).toEqual([])
})

it('deactivates an extension, also for its phones', async () => {
  const lines = `/app/v1/pbxes/${HARBOR_NORTH_PBX_ID}/extension-lines/`
  const line = { type: 'ExtensionLine', name: 'Recall desk', number: '20' }
  const { id } = await sendRequestAs(service, 'flora', 'POST', lines, line)
  service.get(extensionSettings).rejectNextChange(HARBOR_NORTH_PBX_ID, '20')
  expect(
    await sendRequestAs(service, 'flora', 'POST', `${lines}${id}/set-active-state/`, { active: false }),
  ).toBe(409)
  await sendRequestAs(service, 'flora', 'POST', `${lines}${id}/set-active-state/`, { active: false })
  expect(await list('status_filter=inactive', HARBOR_NORTH_PBX_ID, 'flora')).toEqual(['Recall desk'])
})

it('deletes an extension that switchboards use only if another one replaces it', async () => {
  const { findByNumber } = service.get(extensionSettings)
  const queue = `/app/v1/extensions/${findByNumber(DENTAL_PBX_ID, '300').id}/`
  expect(await sendRequestAs(service, 'anna', 'DELETE', queue)).toBe(409)

  const [line, successor, other] = ['1002', '1003', '1004'].map(
    number => findByNumber(CLINICS_PBX_ID, number).id,
  )
  const board = { extension_dial_plan: SWITCHBOARD_EXTENSION_IDS.clinics }
  const createNodes = (id?: number) => [{ line_id: `${id}` }, { extensions: [`${other}`, `${id}`] }, { id }]
  const path = `/app/v1/switchboards/${SWITCHBOARD_EXTENSION_IDS.clinics}/`
  await sendRequestAs(service, 'sula', 'PATCH', path, { ...board, json_data: createNodes(line) })
  const body = { reassign_to_extension_id: successor }
  const lines = `/app/v1/pbxes/${CLINICS_PBX_ID}/extension-lines/`
  await sendRequestAs(service, 'sula', 'POST', `${lines}${line}/delete-and-reassign/`, body)
  const [first, second] = createNodes(successor)
  const { json_data } = await sendRequestAs(service, 'sula', 'GET', path)
  expect(json_data).toEqual([first, second, { id: line }])
})
