// Determines the name and number of the remote party from the sources that a call may have.
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { getContactFullName } from '@/telephony/calls/caller-contact'
import type { PhoneCall } from '../../bridge/calls'

interface CallerIdentity {
  number: string
  name: string
}

/**
 * Returns the remote party's name and number. With `prefersCallerId`, the caller ID of the call takes precedence over
 * the contact.
 */
export function getCallerIdentity(call: PhoneCall, prefersCallerId = false): CallerIdentity {
  const { sipCallerId, contactInfo, number, name } = call
  if (prefersCallerId && sipCallerId) return toCallerIdentity(sipCallerId)
  if (contactInfo) {
    return toCallerIdentity({
      number: contactInfo.phone_number || number,
      name: getContactFullName(contactInfo) || name,
    })
  }
  return toCallerIdentity({ number: sipCallerId?.number || number, name: sipCallerId?.name || name })
}

/** Returns the remote party's name, or the number if there is no name. */
export function getCallerLabel(call: PhoneCall, prefersCallerId = false): string {
  const { name, number } = getCallerIdentity(call, prefersCallerId)
  return name || formatPhoneNumber(number)
}

function toCallerIdentity({ number, name }: { number: string | null; name: string | null }): CallerIdentity {
  return { number: number ?? '', name: name ?? '' }
}
