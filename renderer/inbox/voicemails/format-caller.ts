import { formatNationalPhoneNumber } from '@/core/formats/phone-numbers'
import type { VoicemailRecord } from '@/core/service/voicemails'
import { appI18n } from '@/core/texts/app-i18n'

/** Returns the number if the caller has withheld the name. */
export function getCallerName(voicemail: VoicemailRecord): string {
  return voicemail.caller_id_name || formatCallerNumber(voicemail)
}

export function formatCallerNumber({ caller_id_number }: VoicemailRecord): string {
  return formatNationalPhoneNumber(caller_id_number ?? '') || appI18n.t('calls.detail.unknownNumber')
}
