// The custom statuses that administrators define for agents.
import type { CustomStatusFields, CustomStatusRecord } from '../../renderer/core/service/call-center-agents'
import { Collection } from '../collection'
import { getGatewayListPage } from '../gateway-list-page'
import type { ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import { DENTAL_PBX_ID, type SeedUser, toUuid } from '../seed'

type Status = CustomStatusRecord & { id: string; pbx_id: number }

const FIELDS = ['name', 'description', 'availability'] as const

export default function agentStatuses({ seed }: ServiceContext) {
  const collection = new Collection<Status>(() => [
    {
      id: toUuid('d', 1),
      pbx_id: DENTAL_PBX_ID,
      name: 'Lunch',
      description: 'Back in an hour',
      availability: 'Away',
    },
    { id: toUuid('d', 2), pbx_id: DENTAL_PBX_ID, name: 'Paperwork', description: '', availability: 'Online' },
  ])

  /** Returns the id of a PBX, which the gateway identifies only by its uuid. */
  const findPbxId = (person: SeedUser, uuid: string): number => {
    const pbx = seed.pbxes.find(entry => entry.uuid === uuid && person.pbx_ids.includes(entry.id))
    if (!pbx) throw new HttpError(404, { message: 'Not found.' })
    return pbx.id
  }

  return {
    collection,
    findPbxId,
    routes: defineRoutes({
      'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses': ({ person, parameter, address }) => {
        const pbxId = findPbxId(person, parameter('pbx_uuid'))
        return getGatewayListPage(
          collection.all.filter(status => status.pbx_id === pbxId),
          address,
        )
      },
      'POST /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses': ({ person, parameter, text }) =>
        collection.add({
          ...readInput(text),
          id: toUuid('d', collection.all.length + 1),
          pbx_id: findPbxId(person, parameter('pbx_uuid')),
        }),
      'PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses/{uuid}': ({
        person,
        parameter,
        text,
        read,
      }) => {
        const sent = FIELDS.filter(field => read(field) !== undefined)
        const changes = Object.fromEntries(sent.map(field => [field, text(field)]))
        return Object.assign(collection.find(person, parameter('uuid')), changes)
      },
      'DELETE /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses/{uuid}': ({ person, parameter }) =>
        collection.remove(collection.find(person, parameter('uuid'))),
    }),
  }
}

function readInput(text: (field: keyof CustomStatusFields) => string): CustomStatusFields {
  return { name: text('name'), description: text('description'), availability: text('availability') }
}
