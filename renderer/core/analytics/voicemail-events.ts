/** Analytics events for voicemails, in the namespace `vm`. */
export const VoicemailAnalyticsEvent = {
  ExtensionFilterChanged: 'ext_fltr_chngd',
  UnreadFilterChanged: 'unrd_fltr_chngd',
  LinkCopied: 'link_copied',
  LinkCopiedAtTimestamp: 'link_copied_tmstmp',
  VoicemailDeleted: 'vm_dlt',
  VoicemailMarkedAsUnread: 'vm_unrd',
  VoicemailSelected: 'vm_slctd',
  VoicemailLoadError: 'vm_load_err',
  VoicemailPlayed: 'voicemail_played',
  QuickActionCall: 'quick_action_c2c',
  QuickActionText: 'quick_action_text',
} as const
/**
 * `track` adds the namespace to each value, even to one that already starts with it: 'link_copied'
 * is sent as `vm_link_copied`, and 'vm_dlt' as `vm_vm_dlt`.
 */
export type VoicemailAnalyticsEvent = (typeof VoicemailAnalyticsEvent)[keyof typeof VoicemailAnalyticsEvent]
