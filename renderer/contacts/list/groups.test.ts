import { expect, it } from 'vitest'
import type { Contact } from '@/core/service/contacts'
import { groupContactsByFirstLetter } from './groups'

const contact = (given_name: string | null, family_name: string | null = null): Contact => ({
  id: 1,
  given_name,
  family_name,
  contact_source_id: 1,
})

it('groups by the available name, ignoring the case and supporting accented letters', () => {
  const contacts = [
    contact(null, 'Zed'),
    contact('bob'),
    contact('Alice'),
    contact('  ', 'Yu'),
    contact('Émile'),
    contact(''),
  ]
  const groups = [...groupContactsByFirstLetter(contacts)].map(([letter, people]) => [letter, people.length])
  expect(groups).toEqual([
    ['#', 1],
    ['A', 1],
    ['B', 1],
    ['É', 1],
    ['Y', 1],
    ['Z', 1],
  ])
})
