// Who is on the other end of a call: several sources may know, and not all of them the same.
import { getContactFullName } from '@/telephony/calls/caller-contact'
import type { PhoneCall } from '../../bridge/calls'

interface CallerIdentity {
  number: string
  name: string
}

/** `prefersCallerId`: as the caller's own phone gave it, even where a contact knows more. */
export function getCallerIdentity(call: PhoneCall, prefersCallerId = false): CallerIdentity {
  const { sipCallerId, contactInfo, number, name } = call
  if (prefersCallerId && sipCallerId) return complete(sipCallerId)
  if (contactInfo) {
    return complete({
      number: contactInfo.phone_number || number,
      name: getContactFullName(contactInfo) || name,
    })
  }
  return complete({ number: sipCallerId?.number || number, name: sipCallerId?.name || name })
}

function complete({ number, name }: { number: string | null; name: string | null }): CallerIdentity {
  return { number: number ?? '', name: name ?? '' }
}
