import type { LineAssignee } from '@/core/service/voip-profiles'
import { listPage } from '../collection'
import type { ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import { DENTAL_PBX_ID } from '../seed'
import allUsers from './all-users'

const BOTS = [{ id: 1, pbx_id: DENTAL_PBX_ID, full_name: 'Night assistant' }]

/** The identities of extensions in calls. Each user has one on each of their PBXs. */
export default function voipProfiles({ get }: ServiceContext) {
  const { ofPbx } = get(allUsers)

  const listOf = (pbxId: number): LineAssignee[] => [
    ...BOTS.filter(({ pbx_id }) => pbx_id === pbxId).map(({ id, full_name }) => ({
      id,
      full_name,
      subject_type: 'bot' as const,
      subject_id: id,
    })),
    ...ofPbx(pbxId).map(({ id, first_name, last_name }) => ({
      id: toProfileId(pbxId, id),
      full_name: `${first_name} ${last_name}`,
      subject_type: 'user' as const,
      subject_id: id,
    })),
  ]

  return {
    toProfileId,

    findUser(pbxId: number, profileId: number): number {
      const profile = listOf(pbxId).find(({ id }) => id === profileId)
      if (profile?.subject_type !== 'user' || profile.subject_id === undefined) {
        throw new HttpError(400, { assigned_voip_profile_id: ['There is no such profile.'] })
      }
      return profile.subject_id
    },

    routes: defineRoutes({
      'GET /app/v1/voip-profiles/': ({ person, address }) => {
        const pbxId = Number(address.searchParams.get('pbx_id'))
        const ids = pbxId ? [pbxId] : person.pbx_ids
        return listPage(ids.filter(id => person.pbx_ids.includes(id)).flatMap(listOf), address)
      },
    }),
  }
}

function toProfileId(pbxId: number, userId: number): number {
  return userId * 10_000 + pbxId
}
