/** Analytics events for texts and snippets, in the namespace `msg`. */
export const MessagingAnalyticsEvent = {
  MessageSent: 'message_sent',
  MessageSendFailed: 'message_send_failed',
  MmsMessagePreviewed: 'mms_message_previewed',
  MmsMessageDownloaded: 'mms_message_downloaded',
  MmsPreviewDownloadMissingParams: 'mms_preview_download_failed_missing_params',
  MmsPreviewDownloadFailed: 'mms_preview_download_failed',
  ThreadSelected: 'thread_selected',
  ThreadRenameRequest: 'thread_rename_request',
  NewThreadModalOpened: 'new_thread_modal_opened',
  NewThreadModalGroupSelected: 'new_thread_modal_group_selected',
  NewThreadModalSendPressed: 'new_thread_modal_send_pressed',
  MarkAllAsRead: 'mark_all_as_read',
  UpgradeButtonClicked: 'upgrade_button_clicked',
  QuickActionCall: 'quick_action_c2c',
  SnippetSelected: 'snippet_selected',
  CreateSnippetSuccess: 'create_snippet_success',
  CreateSnippetFailure: 'create_snippet_failure',
  DeleteSnippetSuccess: 'delete_snippet_success',
} as const
/**
 * Keys and values can differ: `QuickActionCall` stands for 'quick_action_c2c', and only the value
 * type-checks as an event. The voicemail events contain the same value, so the prefix that `track`
 * adds is what keeps the two apart, as `msg_quick_action_c2c` and `vm_quick_action_c2c`.
 */
export type MessagingAnalyticsEvent = (typeof MessagingAnalyticsEvent)[keyof typeof MessagingAnalyticsEvent]
