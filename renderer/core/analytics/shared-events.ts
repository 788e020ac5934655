/** Analytics events that don't belong to a single feature, in the namespace `shared`. */
export const SharedAnalyticsEvent = {
  BlockNumber: 'blk_num',
  UnblockNumber: 'unblk_num',
  RateLimitError: 'rate_limit_error',
  SettingsMenuChanged: 'settings_menu_changed',
  NotificationBannerEnableClicked: 'notification_banner_enable_clicked',
  NotificationBannerGranted: 'notification_banner_granted',
  NotificationBannerBlocked: 'notification_banner_blocked',
  VersionBannerShown: 'version_banner_shown',
  VersionBannerDismissed: 'version_banner_dismissed',
  VersionBannerRefreshed: 'version_banner_refreshed',
  ReleaseNotificationsToggled: 'release_notifications_toggled',
  AnnouncementShown: 'announcement_shown',
  AnnouncementDismissed: 'announcement_dismissed',
  AnnouncementCtaClicked: 'announcement_cta_clicked',
} as const
/**
 * Indexing the type of the object with all of its keys gives the union of its values, so an event
 * added above is included by itself. `track` puts the namespace in front: 'blk_num' is sent as
 * `shared_blk_num`.
 */
export type SharedAnalyticsEvent = (typeof SharedAnalyticsEvent)[keyof typeof SharedAnalyticsEvent]
