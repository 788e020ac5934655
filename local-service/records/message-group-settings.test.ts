import { afterEach, beforeEach, expect, it } from 'vitest'
import type { MessageGroup, MessageGroupMember, UserMessageGroup } from '@/core/service/messaging'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import type { Page } from '../../renderer/core/service/pagination'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const GROUPS = '/app/v1/message-groups/'
const MEMBERS = '/app/v1/message-group-members/'
const CLINIC_1 = 101
const GRACES_LINE = 10_001
/** Numbers that support texts and belong to no group. */
const [FREE, OTHER_FREE] = [107, 147]

it('shows the same group in the inbox of its members, the administration and the phone numbers', async () => {
  const inbox = async () => {
    const page: Page<UserMessageGroup> = await sendRequestAs(
      service,
      'grace',
      'GET',
      '/message-groups/?pbx_id=10',
    )
    return page.results.map(({ name, phone_numbers }) => [name, ...phone_numbers.map(({ number }) => number)])
  }
  const groupOf = async (id: number) => {
    const number: PhoneNumberRecord = await sendRequestAs(
      service,
      'grace',
      'GET',
      `/app/v1/phone-numbers/${id}/`,
    )
    return number.sms_information?.group_name
  }
  expect(await inbox()).toEqual([])
  const member: MessageGroupMember = await sendRequestAs(service, 'grace', 'POST', MEMBERS, {
    group_id: CLINIC_1,
    extension_id: GRACES_LINE,
  })
  await sendRequestAs(service, 'grace', 'PATCH', `${GROUPS}${CLINIC_1}/`, {
    name: 'First clinic',
    secondary_phone_number_ids: [FREE],
  })
  expect(await inbox()).toEqual([['First clinic', '+12135550000', '+12135550006']])
  expect(await groupOf(FREE)).toBe('First clinic')
  // A replaced number leaves the group.
  await sendRequestAs(service, 'grace', 'PATCH', `${GROUPS}${CLINIC_1}/`, {
    primary_phone_number_id: FREE,
    secondary_phone_number_ids: [],
  })
  expect([await groupOf(FREE), await groupOf(101)]).toEqual(['First clinic', null])
  await sendRequestAs(service, 'grace', 'DELETE', `${MEMBERS}${member.id}/`)
  expect(await inbox()).toEqual([])
})

it('searches and sorts groups by name and number', async () => {
  const list = async (query: string) => {
    const page: Page<MessageGroup> = await sendRequestAs(
      service,
      'grace',
      'GET',
      `${GROUPS}?pbx_id=10&limit=2&${query}`,
    )
    return [page.count, ...page.results.map(({ name }) => name)]
  }
  expect(await list('ordering=name')).toEqual([120, 'Texts of clinic 1', 'Texts of clinic 2'])
  expect(await list('ordering=-primary_phone_number')).toEqual([
    120,
    'Texts of clinic 120',
    'Texts of clinic 119',
  ])
  expect(await list('search=555-0020')).toEqual([1, 'Texts of clinic 2'])
})

it.each<[string, string, string, string, object | undefined, number]>([
  [
    'a new group of an administrator without permission',
    'grace',
    'POST',
    GROUPS,
    { primary_phone_number_id: FREE },
    403,
  ],
  ['a name that another group has', 'sven', 'POST', GROUPS, { name: 'texts of CLINIC 2' }, 400],
  ['a number that another group has', 'sven', 'POST', GROUPS, { primary_phone_number_id: 121 }, 400],
  ['a number without texts', 'sven', 'POST', GROUPS, { primary_phone_number_id: 102 }, 400],
  ['a number of another PBX', 'sven', 'POST', GROUPS, { primary_phone_number_id: 1 }, 400],
  ['an extension of another PBX', 'grace', 'POST', MEMBERS, { group_id: CLINIC_1, extension_id: 1220 }, 400],
  ['the deletion of a group by an administrator', 'grace', 'DELETE', `${GROUPS}${CLINIC_1}/`, undefined, 403],
  ['access to a group of another PBX', 'anna', 'GET', `${GROUPS}${CLINIC_1}/`, undefined, 404],
])('rejects %s', async (_what, person, method, path, body, status) => {
  const group = { pbx_id: 10, name: 'New', primary_phone_number_id: OTHER_FREE }
  expect(await sendRequestAs(service, person, method, path, body && { ...group, ...body })).toBe(status)
})
