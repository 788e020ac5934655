/** Analytics events in the namespace `fax`. */
export const FaxAnalyticsEvent = {
  FileSelected: 'file_slctd',
  FileRemoved: 'file_removed',
  LinkCopied: 'link_copied',
  ConfirmationEmailAdded: 'conf_email_added',
  ConfirmationEmailRemoved: 'conf_email_removed',
  SendSuccess: 'send_success',
  SendFailure: 'send_failure',
  Selected: 'selected',
  NewFaxModalOpened: 'new_fax_modal_opened',
  QuickActionResend: 'quick_action_resend',
  QuickActionReply: 'quick_action_reply',
  PreviewOpenedInTab: 'preview_opened_in_tab',
  PreviewLoadFailed: 'preview_load_failed',
  PreviewDownloaded: 'preview_downloaded',
  PreviewDownloadFailed: 'preview_download_failed',
  PreviewPrint: 'preview_print',
  PreviewPrintFallback: 'preview_print_fallback',
} as const
/**
 * Depends on `as const` above: without it, the values would widen to `string`, and `track` would
 * accept any text for `fax`. With it, 'send_success' compiles, and a misspelt name is rejected
 * before it can be sent.
 */
export type FaxAnalyticsEvent = (typeof FaxAnalyticsEvent)[keyof typeof FaxAnalyticsEvent]
