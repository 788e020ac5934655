import type { PhoneNumberRecord } from '@/core/service/phone-numbers'

const { compare } = new Intl.Collator()

/** Sorts the numbers by name, with those intended for `use` first. */
export function sortPhoneNumbersForPurpose(
  use: 'callerId' | 'fax',
  numbers: readonly PhoneNumberRecord[],
): PhoneNumberRecord[] {
  const isIntendedForUse = ({ type, name }: PhoneNumberRecord) =>
    use === 'callerId' ? type === 'caller_id' : /fax/i.test(name)
  return numbers.toSorted(
    (one, other) =>
      Number(isIntendedForUse(other)) - Number(isIntendedForUse(one)) || compare(one.name, other.name),
  )
}
