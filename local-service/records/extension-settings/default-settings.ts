// The default settings of extensions.
import {
  type CallQueueRequestBody,
  ExtensionType,
  type TypeSpecificExtensionFields,
  type VirtualFaxRequestBody,
} from '@/core/service/extension-records'
import type { SeedExtension } from '../../seed'

const MAILBOX = {
  voicemail_time_zone: 'Eastern Time (US & Canada)',
  voicemail_password: '4711',
  send_email_notifications: false,
  message_email_address: null,
  attach_voicemail_message: false,
  delete_message_after_send: false,
  use_system_greetings: true,
  outgoing_message_unavailable_id: null,
}

const QUEUE: Omit<CallQueueRequestBody, 'name' | 'number'> = {
  omit_from_directory: 1,
  ring_strategy: 'round-robin',
  pre_call_announcement: null,
  max_no_answer: 50,
  busy_delay_time: 10,
  reject_delay_time: 10,
  wrap_up_time: 10,
  no_answer_delay_time: 160,
  max_ring_duration: 8,
  queue_max_callers: 50,
  playlist_id: null,
  max_wait_time: 600,
  queue_timeout_destination: null,
  queue_escape_destination: null,
  periodic_announcements_enable: 0,
  position_announcement_frequency: 30,
  periodic_announcement_message: null,
  call_queue_members: [],
}

const FAX: Omit<VirtualFaxRequestBody, 'name' | 'number'> = {
  omit_from_directory: 1,
  receiving_email_destination: null,
  allow_message_review: 0,
  secure_fax_download_count: 5,
  secure_fax_failed_login_retries: 5,
  secure_fax_link_expiry_minutes: 2880,
}

export function createDefaultSettings(
  { name, number, type, id, sip_password }: SeedExtension,
  /** The ids of the user groups that can read the extension's faxes or hear its voicemails. */
  userGroups: number[],
): TypeSpecificExtensionFields {
  switch (type) {
    case ExtensionType.RingGroup:
      return {
        type,
        name,
        number,
        omit_from_directory: 1,
        ring_strategy: 'Ring All',
        custom_ringback_audio_id: null,
        ring_group_members: [],
      }
    case ExtensionType.CallQueue:
      return { ...QUEUE, type, name, number }
    case ExtensionType.ConferenceRoom:
      return {
        type,
        name,
        number,
        omit_from_directory: 1,
        moderator_required: 1,
        moderator_pin: '2468',
        conference_pin: '1357',
        conference_pin_required: 1,
        participants_join_muted: 0,
        announce_new_participants: 1,
        pre_call_announcement: null,
        playlist: null,
      }
    case ExtensionType.VirtualFax:
      return {
        ...FAX,
        type,
        name,
        number,
        has_resendable_secure_faxes: id % 2 === 0,
        user_group_ids: userGroups,
      }
    case ExtensionType.SharedVoicemail:
      return { ...MAILBOX, type, play_voicemail_instructions: true, user_group_ids: userGroups }
    case ExtensionType.Switchboard:
      return { type }
    default:
      return {
        ...MAILBOX,
        type: ExtensionType.Line,
        name,
        number,
        outbound_extension: 0,
        forwarding_number: null,
        outbound_local_area_code: null,
        outbound_external_callerid: null,
        findme_mode: '0',
        findme_delay: 0,
        findme_cellphone: null,
        call_recording: 2,
        t38_device: 0,
        preferred_codec: 'OPUS',
        in_call_star_codes_enabled: true,
        use_local_presence: 0,
        dial_now: id % 3 === 0 ? { cellular: '+12025550171', dial_now: '+12025550172' } : null,
        sip_secret: sip_password,
      }
  }
}
