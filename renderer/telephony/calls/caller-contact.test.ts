import { expect, it } from 'vitest'
import { getContactRecord } from './caller-contact'

const former = { version: 1, phone_number: '5550199', contact_external_id: 'a' }
const current = { ...former, version: 2 }

it.each<[contacts: unknown, found: unknown]>([
  [[former, current], current],
  [[former], undefined],
  [[null, current], current],
  ['Lea', undefined],
  [{}, undefined],
])('finds in %j the contact %j', (contacts, found) => {
  // As it comes off the wire.
  expect(Reflect.apply(getContactRecord, undefined, [contacts, true])).toEqual(found)
})
