// The values of the form for a line, and their conversion from and to the format of the service.
import {
  type ExtensionType,
  type LineExtensionChanges,
  toNumericFlag,
} from '@/core/service/extension-records'
import type { ExtensionDetailsOf } from '@/core/service/extensions'
import type { LineAssignee } from '@/core/service/voip-profiles'
import {
  toStoredVoicemailEmails,
  toVoicemailFieldValues,
  toVoicemailGreetingId,
  type VoicemailFieldValues,
} from '../mailbox/voicemail-field-values'

export type LineExtensionDetails = ExtensionDetailsOf<typeof ExtensionType.Line>

/** Off, on, and on with all phones ringing at once. */
export const FIND_ME_MODES = ['0', '1', '2'] as const
/** In seconds. */
export const FIND_ME_DELAYS = [0, 5, 10, 15] as const
/** Off, on, and as the settings of the PBX define. */
export const CALL_RECORDING_MODES = [0, 1, 2] as const

export interface LineFormValues extends VoicemailFieldValues {
  name: string
  number: string
  location_id: number | null
  assigned_voip_profile_id: number | null
  /** Whether the line only forwards its calls. */
  outbound_extension: boolean
  forwarding_number: string
  findme_mode: (typeof FIND_ME_MODES)[number]
  findme_delay: (typeof FIND_ME_DELAYS)[number]
  findme_cellphone: string
  outbound_local_area_code: string
  outbound_external_callerid: string
  omit_from_directory: boolean
  t38_device: boolean
  preferred_codec: string
  in_call_star_codes_enabled: boolean
  call_recording: (typeof CALL_RECORDING_MODES)[number]
  voicemail_enabled: boolean
}

interface LineDefaults {
  number: string
  pin: string
  profileId: number | null
  callerId: string
  /** The time zone of the PBX. */
  timeZone: string | null | undefined
  areaCode: string | null | undefined
}

/** Returns the VoIP profile of a line, or else that of its user. Some profiles have no `subject_id`. */
export function getAssignedProfileId(
  line: Pick<LineExtensionDetails, 'assigned_profile' | 'assigned_user'> | undefined,
  profiles: readonly LineAssignee[] = [],
): number | null {
  const userId = line?.assigned_user?.id
  const profileOfUser = userId ? profiles.find(({ subject_id }) => subject_id === userId) : undefined
  return line?.assigned_profile?.id ?? profileOfUser?.id ?? null
}

export function toLineFormValues(
  line: LineExtensionDetails | undefined,
  defaults: LineDefaults,
): LineFormValues {
  return {
    ...toVoicemailFieldValues(line, defaults),
    name: line?.name ?? '',
    number: line?.number ?? defaults.number,
    location_id: line?.location?.id ?? null,
    assigned_voip_profile_id: defaults.profileId,
    outbound_extension: Boolean(Number(line?.outbound_extension ?? 0)),
    forwarding_number: line?.forwarding_number ?? '',
    findme_mode: FIND_ME_MODES.find(mode => mode === String(line?.findme_mode)) ?? '0',
    findme_delay: FIND_ME_DELAYS.find(delay => delay === Number(line?.findme_delay)) ?? 0,
    findme_cellphone: line?.findme_cellphone ?? '',
    outbound_local_area_code: (line ? line.outbound_local_area_code : defaults.areaCode) ?? '',
    outbound_external_callerid: defaults.callerId,
    omit_from_directory: Boolean(line?.omit_from_directory),
    t38_device: Boolean(line?.t38_device),
    preferred_codec: line?.preferred_codec ?? 'OPUS',
    in_call_star_codes_enabled: Boolean(line?.in_call_star_codes_enabled ?? true),
    call_recording: CALL_RECORDING_MODES.find(mode => mode === Number(line?.call_recording ?? 2)) ?? 2,
    voicemail_enabled: line ? Boolean(line.voicemail_enabled) : true,
  }
}

interface SaveContext {
  /** The stored line, or `undefined` for a new one. */
  current: LineExtensionDetails | undefined
  isStaff: boolean
}

export function toLineExtensionBody(
  values: LineFormValues,
  { current, isStaff }: SaveContext,
): LineExtensionChanges {
  const notifies = values.voicemail_enabled && values.send_email_notifications
  return {
    name: values.name.trim(),
    number: values.number.trim(),
    ...(values.assigned_voip_profile_id !== null && {
      assigned_voip_profile_id: values.assigned_voip_profile_id,
    }),
    location_id: values.location_id,
    outbound_extension: toNumericFlag(values.outbound_extension),
    outbound_local_area_code: values.outbound_local_area_code.trim() || null,
    outbound_external_callerid: values.outbound_external_callerid || null,
    voicemail_enabled: values.voicemail_enabled,
    voicemail_time_zone: values.voicemail_time_zone || null,
    voicemail_password: values.voicemail_password || null,
    send_email_notifications: notifies,
    message_email_address: toStoredVoicemailEmails(values, current?.message_email_address),
    ...(notifies && {
      attach_voicemail_message: values.attach_voicemail_message,
      delete_message_after_send: values.delete_message_after_send,
    }),
    use_system_greetings: values.use_system_greetings,
    outgoing_message_unavailable_id: toVoicemailGreetingId(values),
    findme_mode: values.findme_mode,
    findme_delay: values.findme_delay,
    findme_cellphone: removeSeparators(values.findme_cellphone) || null,
    omit_from_directory: values.omit_from_directory,
    forwarding_number: toForwardingNumber(values, current?.forwarding_number),
    call_recording: values.call_recording,
    ...(isStaff && {
      t38_device: toNumericFlag(values.t38_device),
      preferred_codec: values.preferred_codec || null,
      in_call_star_codes_enabled: values.in_call_star_codes_enabled,
    }),
  }
}

/**
 * Returns the forwarding number to store. The form checks it only while calls are forwarded, so a changed value may be
 * malformed and is then left out. An unchanged value stays as stored.
 */
function toForwardingNumber(
  { forwarding_number: number }: LineFormValues,
  stored: string | null | undefined,
) {
  if (number === (stored ?? '')) return stored ?? null
  return isDialableNumber(number) ? removeSeparators(number) : null
}

/** Removes the separators that only make a number easier to read. */
function removeSeparators(number: string): string {
  return number.replace(/[\s-]/g, '')
}

export function isDialableNumber(number: string): boolean {
  return /^\+?\d{1,15}$/.test(removeSeparators(number))
}
