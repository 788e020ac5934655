// The users of a PBX, for its administrators.
import type { PbxUser } from '@/core/service/users'
import { listPage } from '../collection'
import type { ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import type { SeedUser } from '../seed'
import allUsers from './all-users'
import members from './members'
import users from './users'

export default function pbxUsers({ get }: ServiceContext) {
  const { all, ofPbx } = get(allUsers)
  const { findSettings, changeSettings, remove } = get(members)
  const { toAccount, requireSenior } = get(users)

  const toPbxUser = (pbxId: number, member: SeedUser): PbxUser => ({
    id: member.id * 10_000 + pbxId,
    user: toAccount(member),
    ...findSettings(pbxId, member),
  })
  const findPbx = (person: SeedUser, pbxId: string): number => {
    if (!person.pbx_ids.includes(Number(pbxId))) throw new HttpError(404, { message: 'Not found.' })
    return Number(pbxId)
  }
  const findMember = (pbxId: number, userId: string): SeedUser => {
    const member = ofPbx(pbxId).find(({ id }) => String(id) === userId)
    if (!member) throw new HttpError(404, { message: 'Not found.' })
    return member
  }

  return {
    routes: defineRoutes({
      'GET /app/v1/pbxes/{pbxId}/users/': ({ person, parameter, address }) => {
        const pbxId = findPbx(person, parameter('pbxId'))
        const found = ofPbx(pbxId)
        const page = listPage(found.map(toAccount), address, { searched: ['name', 'username', 'email'] })
        const results = page.results.flatMap(({ id }) => found.find(member => member.id === id) ?? [])
        return { ...page, results: results.map(member => toPbxUser(pbxId, member)) }
      },
      'POST /app/v1/pbxes/{pbxId}/users/': ({ person, parameter, read }) => {
        requireSenior(person)
        const pbxId = findPbx(person, parameter('pbxId'))
        const user = all().find(({ id }) => id === read('user'))
        if (!user) throw new HttpError(400, { user: ['There is no such user.'] })
        if (user.pbx_ids.includes(pbxId)) throw new HttpError(400, { user: ['They belong to it already.'] })
        changeSettings(pbxId, user, read)
        user.pbx_ids = [...user.pbx_ids, pbxId]
        return toPbxUser(pbxId, user)
      },
      'PATCH /app/v1/pbxes/{pbxId}/users/{userId}/': ({ person, parameter, read }) => {
        requireSenior(person)
        const pbxId = findPbx(person, parameter('pbxId'))
        const member = findMember(pbxId, parameter('userId'))
        changeSettings(pbxId, member, read)
        return toPbxUser(pbxId, member)
      },
      'DELETE /app/v1/pbxes/{pbxId}/users/{userId}/': ({ person, parameter, address }) => {
        requireSenior(person)
        const pbxId = findPbx(person, parameter('pbxId'))
        const member = findMember(pbxId, parameter('userId'))
        const successorId = address.searchParams.get('reassign_assets_to')
        const successor = ofPbx(pbxId).find(({ id }) => String(id) === successorId)
        if (successorId && !successor)
          throw new HttpError(400, { reassign_assets_to: ['There is no such user.'] })
        remove(pbxId, member, successor)
      },
    }),
  }
}
