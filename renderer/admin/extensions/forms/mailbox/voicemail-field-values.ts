// The values of the form fields for a voicemail box, either of a line or shared.
import { toPhoneTimeZoneName } from '@/core/formats/time-zones'
import type { ExtensionType } from '@/core/service/extension-records'
import type { ExtensionDetailsOf } from '@/core/service/extensions'
import { isEmailList } from '../email-list'

export interface VoicemailFieldValues {
  voicemail_time_zone: string
  voicemail_password: string
  send_email_notifications: boolean
  message_email_address: string
  attach_voicemail_message: boolean
  delete_message_after_send: boolean
  use_system_greetings: boolean
  outgoing_message_unavailable_id: number | null
}

interface VoicemailDefaults {
  /** The time zone of the PBX. */
  timeZone: string | null | undefined
  pin: string
}

export function toVoicemailFieldValues(
  box: ExtensionDetailsOf<typeof ExtensionType.Line | typeof ExtensionType.SharedVoicemail> | undefined,
  { timeZone, pin }: VoicemailDefaults,
): VoicemailFieldValues {
  return {
    voicemail_time_zone: box?.voicemail_time_zone || toPhoneTimeZoneName(timeZone),
    voicemail_password: box ? (box.voicemail_password ?? '') : pin,
    send_email_notifications: Boolean(box?.send_email_notifications),
    message_email_address: box?.message_email_address ?? '',
    attach_voicemail_message: Boolean(box?.attach_voicemail_message),
    delete_message_after_send: Boolean(box?.delete_message_after_send),
    use_system_greetings: Boolean(box?.use_system_greetings ?? true),
    outgoing_message_unavailable_id: box?.outgoing_message_unavailable_id ?? null,
  }
}

/**
 * Returns the addresses to store, separated by commas. The form checks them only while notifications are on, so a
 * changed value may be malformed and is then left out. An unchanged value stays as stored.
 */
export function toStoredVoicemailEmails(
  { message_email_address: addresses }: VoicemailFieldValues,
  stored: string | null | undefined,
): string | null {
  if (addresses === (stored ?? '')) return stored ?? null
  return isEmailList(addresses) ? addresses : null
}

export function toVoicemailGreetingId(values: VoicemailFieldValues): number | null {
  return values.use_system_greetings ? null : values.outgoing_message_unavailable_id
}
