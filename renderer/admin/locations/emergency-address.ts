import type { LocationPhoneNumber } from '@/core/service/pbx-locations'

/** Returns the address to which emergency calls from the number send help, or an empty string if there is none. */
export function formatEmergencyAddress(number: LocationPhoneNumber | null): string {
  return number ? joinNonEmpty([number.e911_address, number.e911_address_2, ...getCityFields(number)]) : ''
}

/** Returns the text of an option: the number with its short address. */
export function formatPhoneNumberOption(number: LocationPhoneNumber): string {
  const address = joinNonEmpty([number.e911_address, ...getCityFields(number)])
  const text = number.number_for_display || number.number
  return address ? `${text} — ${address}` : text
}

function getCityFields({ e911_city, e911_state, e911_postal_code }: LocationPhoneNumber) {
  return [e911_city, e911_state, e911_postal_code]
}

function joinNonEmpty(parts: (string | null | undefined)[]): string {
  return parts.filter(part => part?.trim()).join(', ')
}
