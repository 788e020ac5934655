/** Analytics events for updates of the desktop app, in the namespace `desktop`. */
export const DesktopUpdateAnalyticsEvent = {
  UpdateOffered: 'update_offered',
  UpdateDownloaded: 'update_downloaded',
  UpdateFailed: 'update_failed',
  UpdateBlocked: 'update_blocked',
  UpdateApplied: 'update_applied',
  UpdateNotApplied: 'update_not_applied',
  UpdateRecommendedShown: 'update_recommended_shown',
  UpdateRecommendedDismissed: 'update_recommended_dismissed',
  UpdateRequiredShown: 'update_required_shown',
  UpdateRequiredCompleted: 'update_required_completed',
  UpdatePermissionRequired: 'update_permission_required',
  UpdatePermissionBypassed: 'update_permission_bypassed',
} as const
/**
 * Shares its name with the constant, which works because TypeScript keeps types and values apart.
 * A value added to the constant is accepted by `track` for `desktop` without another edit, because
 * `EventsByNamespace` refers to this type.
 */
export type DesktopUpdateAnalyticsEvent =
  (typeof DesktopUpdateAnalyticsEvent)[keyof typeof DesktopUpdateAnalyticsEvent]
