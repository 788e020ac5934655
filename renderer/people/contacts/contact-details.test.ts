import { expect, it } from 'vitest'
import { ContactSourceKind } from '@/core/formats/contact-sources'
import type { Contact } from '@/core/service/contacts'
import { getContactDetails } from './contact-details'

const SOURCES = [
  { id: 1, name: 'Colleagues', source: ContactSourceKind.Extensions },
  { id: 2, name: 'Patients', source: ContactSourceKind.Curve },
]
const contact = (rest: Partial<Contact>): Contact => ({
  id: 5,
  given_name: 'Sita',
  family_name: 'Rai',
  contact_source_id: 2,
  ...rest,
})
const number = (id: number, label: string, text = `+1202555014${id}`) => ({ id, label, number: text })

it.each([
  ['the primary number', { primary_phone_number: { id: 3 } }, 3],
  ['the first mobile number, if none is primary,', {}, 2],
])('uses %s as the default number', (_which, rest, expected) => {
  const phone_numbers = [number(1, 'home'), number(2, 'mobile'), number(3, 'pager'), number(4, 'fax', '')]
  const details = getContactDetails(contact({ phone_numbers, ...rest }), SOURCES)
  expect(details.defaultNumber?.id).toBe(expected)
  expect(details.numbers.map(({ label }) => label)).toEqual(['home', 'mobile', 'other'])
})

it.each([
  [1, 'fax', ['call'], ['call']],
  [2, 'fax', ['call', 'fax', 'message'], ['call', 'fax', 'message']],
  [2, 'home', ['call', 'message'], ['call', 'message', 'fax']],
])('returns the actions for source %i and a %s number', (contact_source_id, label, quick, actions) => {
  const phone_numbers = [number(1, label)]
  const [entry] = getContactDetails(contact({ contact_source_id, phone_numbers }), SOURCES).numbers
  expect([entry?.availableQuickActions, entry?.availableActions]).toEqual([quick, actions])
})

it('includes a primary number that is missing in the list, and works without sources', () => {
  const primary_phone_number = number(1, 'home')
  for (const phone_numbers of [[], [number(2, 'work', primary_phone_number.number)]]) {
    const details = getContactDetails(contact({ phone_numbers, primary_phone_number }), undefined)
    expect(details.numbers.map(entry => entry.number)).toEqual([primary_phone_number.number])
    expect(details.sourceName).toBeUndefined()
  }
})

it.each([
  [{ given_name: null }, 'Rai'],
  [{ family_name: null }, 'Sita'],
])('uses the only name of a contact: %j', (rest, name) => {
  expect(getContactDetails(contact(rest), SOURCES).name).toBe(name)
})

it('handles a contact without numbers from an unknown source', () => {
  expect(getContactDetails(contact({ contact_source_id: 9 }), SOURCES)).toEqual({
    id: 5,
    name: 'Sita Rai',
    source: 'pbxes',
    sourceName: 'Unknown Source',
    numbers: [],
  })
})
