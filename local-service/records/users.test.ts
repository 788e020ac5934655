import { afterEach, beforeEach, expect, it } from 'vitest'
import type { UserAccount } from '@/core/service/users'
import { HARBOR_PBX_ID } from '../seed'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const OMAR = 23
const TESS = 22
const MEMBERS = `/app/v1/pbxes/${HARBOR_PBX_ID}/users/`
const findMembership = async (userId: number) => {
  const { pbx_users }: UserAccount = await sendRequestAs(service, 'vera', 'GET', `/app/v2/users/${userId}/`)
  return pbx_users?.find(({ pbx_id }) => pbx_id === HARBOR_PBX_ID)
}

it('assigns the extensions and phones of a removed user to another one', async () => {
  const assets = { assigned_extension_count: 2, assigned_device_count: 1 }
  expect(await findMembership(OMAR)).toMatchObject(assets)
  const removal = `${MEMBERS}${OMAR}/?reassign_assets_to=${TESS}`
  expect(await sendRequestAs(service, 'adam', 'DELETE', removal)).toBe(403)
  expect(await sendRequestAs(service, 'vera', 'DELETE', removal)).toBe(204)
  expect(await findMembership(TESS)).toMatchObject(assets)
  expect(await sendRequestAs(service, 'vera', 'DELETE', removal)).toBe(404)
})

it('creates a user who can sign in after a password reset, and none from invalid data', async () => {
  const user = { first_name: 'Kim', last_name: 'Sato', username: 'kimsato', pbx: HARBOR_PBX_ID }
  const create = (fields: object) =>
    sendRequestAs(service, 'vera', 'POST', '/app/v2/users/', { ...user, ...fields })
  expect(await create({ username: 'tess' })).toBe(400)
  expect(await create({ pin: 12 })).toBe(400)
  const { id } = await create({ pin: 1234 })
  expect(await findMembership(id)).toMatchObject({ pin: 1234 })
  expect((await sendRequestAs(service, 'vera', 'GET', `${MEMBERS}?limit=1`)).count).toBe(2001)

  const { reset_url } = await sendRequestAs(service, 'vera', 'GET', `/app/v2/users/${id}/reset-password/`)
  const password = 'a quiet afternoon at sea'
  const body = { token: reset_url.split('/').at(-1), new_password: password }
  expect(await sendRequestAs(service, 'vera', 'POST', '/customers/v1/password-reset/confirm', body)).toBe(204)
  expect(service.accounts.checkPassword('kimsato', password)).toHaveProperty('access')
})
