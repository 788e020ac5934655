import { Collection } from '../collection'
import type { ServiceContext } from '../record-types'
import { defineRoutes } from '../route-table'
import { DENTAL_PBX_ID, ORTHODONTICS_PBX_ID } from '../seed'

interface StoredNumber {
  id: number
  pbx_id: number
  number: string
}

export default function blockedNumbers({ pbx }: ServiceContext) {
  const collection = new Collection<StoredNumber>(() => [
    { id: 1, pbx_id: DENTAL_PBX_ID, number: '+12025550990' },
    { id: 2, pbx_id: ORTHODONTICS_PBX_ID, number: '+13035550990' },
  ])

  if (pbx) {
    pbx.isBlocked = (number, pbxId) =>
      collection.all.some(entry => entry.pbx_id === pbxId && entry.number === number)
  }

  /**
   * Changes all ids, as if another user had unblocked and blocked each number. The ids that clients know become
   * invalid.
   */
  function replaceIds(): void {
    for (const entry of collection.all) entry.id += 1000
  }

  return {
    collection,
    replaceIds,
    commands: { 'The blocked numbers get new ids': replaceIds },
    routes: defineRoutes({
      'GET /blocked-numbers/': ({ person, address }) => {
        const page = collection.list(person, address)
        return { ...page, results: page.results.map(({ id, number }) => ({ id, phone_number: { number } })) }
      },
      'POST /blocked-numbers/': ({ read }) => {
        const blocked = { pbx_id: Number(read('pbx_id')), number: String(read('phone_number')) }
        // Blocking a number again doesn't add another record.
        const known = collection.all.find(
          ({ pbx_id, number }) => pbx_id === blocked.pbx_id && number === blocked.number,
        )
        const { id, number } = known ?? collection.add({ id: collection.nextId, ...blocked })
        return { id, phone_number: number }
      },
      'DELETE /blocked-numbers/{id}/': ({ person, parameter }) =>
        collection.remove(collection.find(person, parameter('id'))),
    }),
  }
}
