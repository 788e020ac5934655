// The fields of each type of extension, in responses and requests.

/** The values of `type` in the API, except for system extensions, which users can't edit. */
export const ExtensionType = {
  Line: 'ExtensionLine',
  RingGroup: 'ExtensionRingGroup',
  CallQueue: 'ExtensionCallQueue',
  ConferenceRoom: 'ExtensionConferenceRoom',
  VirtualFax: 'ExtensionVirtualFaxMachine',
  SharedVoicemail: 'ExtensionSharedVoicemailBox',
  Switchboard: 'ExtensionDialPlan',
} as const
export type ExtensionType = (typeof ExtensionType)[keyof typeof ExtensionType]

type Flag = 0 | 1
/** The service may send flags as numbers or booleans. Read them with `Boolean`, write them with `toNumericFlag`. */
export type FlagOrBoolean = Flag | boolean

export function toNumericFlag(isOn: boolean): Flag {
  return isOn ? 1 : 0
}

/** Settings of a voicemail box. */
interface VoicemailBoxFields {
  voicemail_time_zone: string | null
  voicemail_password: string | null
  send_email_notifications: boolean
  /** One or more addresses, separated by commas. */
  message_email_address: string | null
  attach_voicemail_message: boolean
  delete_message_after_send: boolean
  use_system_greetings: boolean
  /** The id of the sound clip that callers hear instead of the system greeting. */
  outgoing_message_unavailable_id: number | null
}

/** Settings that only staff of the service can change. */
interface InternalLineFields {
  t38_device: Flag
  preferred_codec: string | null
  in_call_star_codes_enabled: boolean
}

interface LineFields extends VoicemailBoxFields, InternalLineFields {
  name: string
  number: string
  /** 1 if the line only forwards calls to `forwarding_number`. */
  outbound_extension: Flag
  forwarding_number: string | null
  outbound_local_area_code: string | null
  outbound_external_callerid: string | null
  /** 0: off. 1: `findme_cellphone` rings after the line. 2: both ring together. */
  findme_mode: '0' | '1' | '2'
  findme_delay: number
  findme_cellphone: string | null
  /** 0: no. 1: yes. 2: as set for the PBX. */
  call_recording: 0 | 1 | 2
}

export interface LineExtensionChanges extends Partial<LineFields> {
  assigned_voip_profile_id?: number
  location_id?: number | null
  voicemail_enabled?: boolean
  omit_from_directory?: boolean
}

export interface NewLineExtension {
  type: typeof ExtensionType.Line
  name: string
  number: string
  assigned_voip_profile_id?: number
  /** The id of a user. Used instead of `assigned_voip_profile_id`. */
  assigned_user?: number
  location_id?: number | null
  outbound_external_callerid?: string | null
}

interface LineRecord extends Omit<LineFields, 'call_recording'> {
  type: typeof ExtensionType.Line
  call_recording: 0 | 1 | 2 | boolean | null
  use_local_presence: number
  dial_now: string | { cellular?: string | null; dial_now?: string | null } | null
  /** Only sent to staff of the service. */
  sip_secret?: string
}

interface CommonFields {
  name: string
  number: string
  omit_from_directory: Flag
}

export interface RingGroupRequestBody extends CommonFields {
  ring_strategy: 'Ring All' | 'Paging Group'
  /** The id of a playlist. Without one, callers hear a ringing tone. */
  custom_ringback_audio_id: number | null
  /** The ids of lines. */
  ring_group_members: number[]
}

export interface NewRingGroup extends Partial<Omit<RingGroupRequestBody, 'name' | 'number'>> {
  name: string
  number: string
  members?: number[]
}

interface RingGroupRecord extends RingGroupRequestBody {
  type: typeof ExtensionType.RingGroup
}

export const QUEUE_RING_STRATEGIES = [
  'ring-all',
  'round-robin',
  'longest-idle-agent',
  'random',
  'agent-with-least-talk-time',
  'agent-with-fewest-calls',
] as const

export interface CallQueueRequestBody extends CommonFields {
  ring_strategy: (typeof QUEUE_RING_STRATEGIES)[number]
  /** The id of a sound clip. */
  pre_call_announcement: number | null
  max_no_answer: number | null
  busy_delay_time: number | null
  reject_delay_time: number | null
  wrap_up_time: number | null
  no_answer_delay_time: number | null
  max_ring_duration: number | null
  queue_max_callers: number | null
  /** The id of the hold music. */
  playlist_id: number | null
  max_wait_time: number | null
  /** The id of an extension, like `queue_escape_destination`. */
  queue_timeout_destination: number | null
  queue_escape_destination: number | null
  periodic_announcements_enable: Flag
  position_announcement_frequency: number | null
  /** The id of a sound clip. Without one, callers hear their position in the queue. */
  periodic_announcement_message: number | null
  /** The ids of lines. */
  call_queue_members: number[]
}

export interface NewCallQueue extends Partial<Omit<CallQueueRequestBody, 'name' | 'number'>> {
  type: typeof ExtensionType.CallQueue
  name: string
  number: string
}

interface CallQueueRecord extends CallQueueRequestBody {
  type: typeof ExtensionType.CallQueue
}

export interface ConferenceRoomRequestBody extends CommonFields {
  type: typeof ExtensionType.ConferenceRoom
  moderator_required: Flag
  /** Four digits. Not sent if empty. */
  moderator_pin?: string
  conference_pin?: string
  conference_pin_required: Flag
  participants_join_muted: Flag
  announce_new_participants: Flag
  /** The id of a sound clip. */
  pre_call_announcement: number | null
  /** The id of the hold music. */
  playlist: number | null
}

export interface NewConferenceRoom extends Partial<Omit<ConferenceRoomRequestBody, 'name' | 'number'>> {
  type: typeof ExtensionType.ConferenceRoom
  name: string
  number: string
}

export interface VirtualFaxRequestBody extends CommonFields {
  /** One or more addresses, separated by commas. */
  receiving_email_destination: string | null
  /** 1 if faxes are read on a page that requires a password. */
  allow_message_review: Flag
  secure_fax_download_count: number
  secure_fax_failed_login_retries: number
  secure_fax_link_expiry_minutes: number
  /** Only sent to change the password. */
  secure_fax_password?: string
}

export interface NewVirtualFax extends Partial<Omit<VirtualFaxRequestBody, 'name' | 'number'>> {
  name: string
  number: string
}

interface VirtualFaxRecord extends VirtualFaxRequestBody {
  type: typeof ExtensionType.VirtualFax
  has_resendable_secure_faxes: boolean
  user_group_ids: number[]
}

export interface SharedVoicemailRequestBody extends CommonFields {
  voicemail_time_zone: string
  voicemail_password: string
  play_voicemail_instructions: Flag
  send_email_notifications: Flag
  message_email_address: string | null
  attach_voicemail_message?: Flag
  delete_message_after_send?: Flag
  use_system_greetings: Flag
  outgoing_message_unavailable_id: number | null
}

export interface NewSharedVoicemail extends SharedVoicemailRequestBody {
  type: typeof ExtensionType.SharedVoicemail
}

interface SharedVoicemailRecord extends VoicemailBoxFields {
  type: typeof ExtensionType.SharedVoicemail
  play_voicemail_instructions: boolean
  user_group_ids: number[]
}

/** The fields that depend on the `type` of an extension. */
export type TypeSpecificExtensionFields =
  | LineRecord
  | RingGroupRecord
  | CallQueueRecord
  | ConferenceRoomRequestBody
  | VirtualFaxRecord
  | SharedVoicemailRecord
  | { type: typeof ExtensionType.Switchboard }

/** Changes to all selected lines. Missing fields stay unchanged. */
export interface LineMassEdit {
  outbound_external_callerid?: string | null
  /** The id of a local presence group, or 0 for none. */
  use_local_presence?: number
  preferred_codec?: string | null
  location_id?: number
  pbx_location_id?: number
}

export interface MobileDevice {
  id: number
  name: string
  os: string
  app_version: string
}
