// Converts a contact to the details that screens show, including the actions for each number.
import { ContactSourceKind } from '@/core/formats/contact-sources'
import { getAgeInYears } from '@/core/formats/dates'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import type { Contact, ContactSource } from '@/core/service/contacts'

const NUMBER_LABELS = ['fax', 'home', 'mobile', 'work', 'other'] as const
type ContactNumberLabel = (typeof NUMBER_LABELS)[number]

type ContactAction = 'call' | 'message' | 'fax'

export interface ContactNumber {
  id: number
  label: ContactNumberLabel
  number: string
  isPrimary: boolean
  isExtension: boolean
  /** Actions at the top of the contact's page, if this is the default number. */
  availableQuickActions: readonly ContactAction[]
  /** Actions beside the number. */
  availableActions: readonly ContactAction[]
}

export interface ContactDetails {
  id: number
  name: string
  source: ContactSourceKind
  /** Missing until the sources have loaded. */
  sourceName?: string
  gender?: string
  age?: number
  /** Excludes entries without a number. */
  numbers: ContactNumber[]
  defaultNumber?: ContactNumber
}

export function getContactDetails(
  contact: Contact,
  sources: readonly ContactSource[] | undefined,
): ContactDetails {
  const source = sources?.find(({ id }) => id === contact.contact_source_id)
  const isExtension = source?.source === ContactSourceKind.Extensions
  const numbers = findPhoneNumbers(contact).map(({ id, label, number }) => {
    const knownLabel = NUMBER_LABELS.find(name => name === label) ?? 'other'
    const isPrimary = id === contact.primary_phone_number?.id
    return { id, label: knownLabel, number, isPrimary, isExtension, ...findActions(knownLabel, isExtension) }
  })
  const findByLabel = (label: ContactNumberLabel) => numbers.find(number => number.label === label)
  const defaultNumber =
    numbers.find(({ isPrimary }) => isPrimary) ?? findByLabel('mobile') ?? findByLabel('home') ?? numbers[0]
  const age = contact.date_of_birth ? getAgeInYears(contact.date_of_birth) : undefined
  return {
    id: contact.id,
    name: getContactName(contact),
    source: source?.source ?? ContactSourceKind.Pbxes,
    ...(sources && { sourceName: source?.name ?? 'Unknown Source' }),
    ...(contact.gender && { gender: contact.gender.charAt(0).toUpperCase() + contact.gender.slice(1) }),
    ...(age !== undefined && { age }),
    numbers,
    ...(defaultNumber && { defaultNumber }),
  }
}

/** Returns the contact's name, the first number if there is no name, or a dash if there is neither. */
export function getContactName(contact: Contact): string {
  const name = `${contact.given_name ?? ''} ${contact.family_name ?? ''}`.trim()
  return name || formatPhoneNumber(findPhoneNumbers(contact)[0]?.number) || '—'
}

/** Returns the numbers that aren't empty. The primary number may be missing in `phone_numbers`, and is added then. */
function findPhoneNumbers({ phone_numbers, primary_phone_number: primary }: Contact) {
  const listed = phone_numbers ?? []
  const isListed = listed.some(({ id, number }) => id === primary?.id || number === primary?.number)
  return (isListed || !primary ? listed : [primary, ...listed]).flatMap(({ id, label, number }) =>
    number ? [{ id, label, number }] : [],
  )
}

function findActions(label: ContactNumberLabel, isExtension: boolean) {
  if (isExtension) return { availableQuickActions: ['call'], availableActions: ['call'] } as const
  return {
    availableQuickActions:
      label === 'fax' ? (['call', 'fax', 'message'] as const) : (['call', 'message'] as const),
    availableActions:
      label === 'fax' ? (['call', 'fax', 'message'] as const) : (['call', 'message', 'fax'] as const),
  }
}
