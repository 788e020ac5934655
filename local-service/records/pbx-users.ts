// The users of a PBX, for its administrators.
import type { PbxUser } from '@/core/service/users'
import { listPage } from '../collection'
import type { Surroundings } from '../kind'
import { defineRoutes, Refusal } from '../route-table'
import type { Person } from '../seed'
import everybody from './everybody'
import members from './members'
import users from './users'

export default function pbxUsers({ get }: Surroundings) {
  const { all, ofPbx } = get(everybody)
  const { findSettings, changeSettings, remove } = get(members)
  const { describe, refuseUnlessSenior } = get(users)

  const describeMember = (pbxId: number, member: Person): PbxUser => ({
    id: member.id * 10_000 + pbxId,
    user: describe(member),
    ...findSettings(pbxId, member),
  })
  const findPbx = (person: Person, pbxId: string): number => {
    if (!person.pbx_ids.includes(Number(pbxId))) throw new Refusal(404, { message: 'Not found.' })
    return Number(pbxId)
  }
  const findMember = (pbxId: number, userId: string): Person => {
    const member = ofPbx(pbxId).find(({ id }) => String(id) === userId)
    if (!member) throw new Refusal(404, { message: 'Not found.' })
    return member
  }

  return {
    routes: defineRoutes({
      'GET /app/v1/pbxes/{pbxId}/users/': ({ person, parameter, address }) => {
        const pbxId = findPbx(person, parameter('pbxId'))
        const found = ofPbx(pbxId)
        const page = listPage(found.map(describe), address, { searched: ['name', 'username', 'email'] })
        const results = page.results.flatMap(({ id }) => found.find(member => member.id === id) ?? [])
        return { ...page, results: results.map(member => describeMember(pbxId, member)) }
      },
      'POST /app/v1/pbxes/{pbxId}/users/': ({ person, parameter, read }) => {
        refuseUnlessSenior(person)
        const pbxId = findPbx(person, parameter('pbxId'))
        const user = all().find(({ id }) => id === read('user'))
        if (!user) throw new Refusal(400, { user: ['There is no such user.'] })
        if (user.pbx_ids.includes(pbxId)) throw new Refusal(400, { user: ['They belong to it already.'] })
        changeSettings(pbxId, user, read)
        user.pbx_ids = [...user.pbx_ids, pbxId]
        return describeMember(pbxId, user)
      },
      'PATCH /app/v1/pbxes/{pbxId}/users/{userId}/': ({ person, parameter, read }) => {
        refuseUnlessSenior(person)
        const pbxId = findPbx(person, parameter('pbxId'))
        const member = findMember(pbxId, parameter('userId'))
        changeSettings(pbxId, member, read)
        return describeMember(pbxId, member)
      },
      'DELETE /app/v1/pbxes/{pbxId}/users/{userId}/': ({ person, parameter, address }) => {
        refuseUnlessSenior(person)
        const pbxId = findPbx(person, parameter('pbxId'))
        const member = findMember(pbxId, parameter('userId'))
        const heirId = address.searchParams.get('reassign_assets_to')
        const heir = ofPbx(pbxId).find(({ id }) => String(id) === heirId)
        if (heirId && !heir) throw new Refusal(400, { reassign_assets_to: ['There is no such user.'] })
        remove(pbxId, member, heir)
      },
    }),
  }
}
