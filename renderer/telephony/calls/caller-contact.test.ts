import { expect, it } from 'vitest'
import { getContactRecord } from './caller-contact'

const former = { version: 1, phone_number: '5550199', contact_external_id: 'a' }
const current = { ...former, version: 2 }

it.each<[contacts: unknown, found: unknown]>([
  [[former, current], current],
  [[former], undefined],
  [[null, current], current],
  [
    [
      {
        ...current,
        preferred_name: null,
        full_name: { first: 'Lea' },
        sources: [null, { id: 1 }],
        external_identifiers: [null, { source_fk_id: 1, contact_status: 3 }],
      },
    ],
    { ...current, sources: [{ id: 1 }], external_identifiers: [{ source_fk_id: 1 }] },
  ],
  ['Lea', undefined],
  [{}, undefined],
])('selects from %j the contact %j', (contacts, found) => {
  // The real data isn't guaranteed to have the declared type.
  expect(Reflect.apply(getContactRecord, undefined, [contacts, true])).toEqual(found)
})
