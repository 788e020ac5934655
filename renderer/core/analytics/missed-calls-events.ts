/** Analytics events for missed calls, in the namespace `mc`. */
export const MissedCallsAnalyticsEvent = {
  PageViewed: 'page_viewed',
  AssigneeChanged: 'assignee_chngd',
} as const
export type MissedCallsAnalyticsEvent =
  (typeof MissedCallsAnalyticsEvent)[keyof typeof MissedCallsAnalyticsEvent]
