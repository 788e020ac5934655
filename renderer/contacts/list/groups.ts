import type { Contact } from '@/core/service/contacts'

const collator = new Intl.Collator()

/** The group of contacts without a name. */
const NAMELESS = '#'

/**
 * Sorts contacts and groups them by the first letter of their given name, or of their family name if there is no
 * given name.
 */
export function groupContactsByFirstLetter(contacts: readonly Contact[]): ReadonlyMap<string, Contact[]> {
  const named = contacts.map(contact => ({ contact, name: findSortName(contact) }))
  named.sort((one, other) => collator.compare(one.name, other.name))
  const groups = new Map<string, Contact[]>()
  for (const { contact, name } of named) {
    const [letter = NAMELESS] = name.toUpperCase()
    const group = groups.get(letter)
    if (group) group.push(contact)
    else groups.set(letter, [contact])
  }
  return groups
}

function findSortName({ given_name, family_name }: Contact): string {
  return given_name?.trim() || family_name?.trim() || ''
}
