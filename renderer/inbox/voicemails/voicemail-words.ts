import { formatNationalPhoneNumber } from '@/core/formats/phone-numbers'
import type { VoicemailRecord } from '@/core/service/voicemails'

/** The number stands in for a caller who has withheld the name. */
export function getCallerName({ caller_id_name, caller_id_number }: VoicemailRecord): string {
  return caller_id_name || formatNationalPhoneNumber(caller_id_number)
}
