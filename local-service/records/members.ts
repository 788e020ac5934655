// The settings that a user has for a single PBX.
import type { PbxMembership } from '@/core/service/users'
import type { ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import type { SeedUser } from '../seed'
import allUsers from './all-users'
import devices from './devices'
import userGroups from './user-groups'

type Settings = Omit<PbxMembership, 'id' | 'pbx_id' | 'pbx_name' | 'user_groups' | `assigned_${string}`>

export default function members({ seed, get }: ServiceContext) {
  const phones = get(devices).collection
  const groups = get(userGroups)
  const { findFor } = get(allUsers)
  const settings = new Map<string, Settings>()
  const getOrCreateSettings = (pbxId: number, { id }: SeedUser): Settings => {
    const key = `${pbxId}/${id}`
    const known = settings.get(key) ?? {
      sending_fax_email: null,
      sending_fax_number: null,
      pin: null,
      fax_title: null,
    }
    settings.set(key, known)
    return known
  }

  const findSettings = (pbxId: number, member: SeedUser) => ({
    ...getOrCreateSettings(pbxId, member),
    user_groups: groups.listOf(pbxId, member.id),
  })

  const listMemberships = (member: SeedUser): PbxMembership[] =>
    seed.pbxes
      .filter(({ id }) => member.pbx_ids.includes(id))
      .map(({ id, name }) => {
        const isAssigned = (asset: { pbx_id: number; user_id: number | null }) =>
          asset.pbx_id === id && asset.user_id === member.id
        return {
          id: member.id * 10_000 + id,
          pbx_id: id,
          pbx_name: name,
          ...findSettings(id, member),
          assigned_extension_count: seed.extensions.filter(isAssigned).length,
          assigned_device_count: phones.all.filter(isAssigned).length,
        }
      })

  return {
    findSettings,

    /** Applies the changes to a member, or none if one is rejected. */
    changeSettings(
      pbxId: number,
      member: SeedUser,
      read: (field: keyof Settings | 'user_groups') => unknown,
    ) {
      const pin = read('pin')
      if (pin != null && !(Number(pin) >= 1000 && Number(pin) <= 9999)) {
        const parameters = [{ name: 'pin', message: 'Choose a PIN from 1000 to 9999.' }]
        throw new HttpError(400, { message: 'Invalid input.', parameters })
      }
      const known = getOrCreateSettings(pbxId, member)
      if (pin !== undefined) known.pin = pin === null ? null : Number(pin)
      for (const field of ['sending_fax_email', 'sending_fax_number', 'fax_title'] as const) {
        const text = read(field)
        if (text !== undefined) known[field] = text ? String(text) : null
      }
      const groupIds = read('user_groups')
      groups.assign(
        pbxId,
        member.id,
        Array.isArray(groupIds) ? groupIds.map(Number) : groups.listOf(pbxId, member.id),
      )
    },

    /** Removes a member from the PBX. Their extensions and phones are assigned to `successor`, if there is one. */
    remove(pbxId: number, member: SeedUser, successor: SeedUser | undefined) {
      for (const asset of [...seed.extensions, ...phones.all]) {
        if (asset.pbx_id === pbxId && asset.user_id === member.id) asset.user_id = successor?.id ?? null
      }
      member.pbx_ids = member.pbx_ids.filter(id => id !== pbxId)
      settings.delete(`${pbxId}/${member.id}`)
      groups.remove(pbxId, member.id)
    },

    listMemberships,

    routes: defineRoutes({
      'GET /app/v2/users/{id}/pbxes/': ({ person, parameter }) => {
        const memberships = listMemberships(findFor(person, parameter('id')))
        return { pbxes: memberships.map(({ pbx_id, pbx_name }) => ({ pbx_id, pbx_name })) }
      },
    }),
  }
}
