import { afterEach, beforeEach, expect, it } from 'vitest'
import type { UserAccount } from '@/core/service/users'
import { HARBOR_NORTH_PBX_ID } from '../seed'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'
import userGroups from './user-groups'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const EVERYONE = 7
const RECEPTION = 8
const RECALLS = 9
const OMAR = 23
const UMA = 26
const groups = `/app/v1/pbxes/${HARBOR_NORTH_PBX_ID}/user-groups/`

async function findGroupsOf(userId: number) {
  const { pbx_users }: UserAccount = await sendRequestAs(service, 'vera', 'GET', `/app/v2/users/${userId}/`)
  return pbx_users?.find(({ pbx_id }) => pbx_id === HARBOR_NORTH_PBX_ID)?.user_groups
}

it('updates the groups of a user with the members of a group, and vice versa', async () => {
  expect(await findGroupsOf(UMA)).toEqual([EVERYONE, RECALLS])
  await sendRequestAs(service, 'vera', 'PATCH', `${groups}${RECEPTION}/`, { users: [OMAR, UMA] })
  expect(await findGroupsOf(UMA)).toContain(RECEPTION)

  const member = `/app/v1/pbxes/${HARBOR_NORTH_PBX_ID}/users/${UMA}/`
  await sendRequestAs(service, 'vera', 'PATCH', member, { user_groups: [RECALLS] })
  expect(await findGroupsOf(UMA)).toEqual([EVERYONE, RECALLS])
  expect((await sendRequestAs(service, 'vera', 'GET', `${groups}${RECEPTION}/`)).users).toEqual([OMAR])
  await sendRequestAs(service, 'vera', 'DELETE', member)
  expect((await sendRequestAs(service, 'vera', 'GET', `${groups}${EVERYONE}/`)).users).not.toContain(UMA)
})

it('allows only senior users to delete a group, and never the generated one', async () => {
  expect(await sendRequestAs(service, 'vera', 'DELETE', `${groups}${RECALLS}/`)).toBe(403)
  expect(await sendRequestAs(service, 'ruth', 'DELETE', `${groups}${EVERYONE}/`)).toBe(400)
  service.get(userGroups).delete('Recalls')
  expect(await sendRequestAs(service, 'ruth', 'DELETE', `${groups}${RECALLS}/`)).toBe(404)
  expect(await sendRequestAs(service, 'ruth', 'POST', groups, { name: 'reception ', users: [] })).toBe(400)
})
