/** What people do with missed calls. Tracked in the namespace `mc`. */
export const MissedCallsAnalyticsEvent = {
  PageViewed: 'page_viewed',
  AssigneeChanged: 'assignee_chngd',
} as const
export type MissedCallsAnalyticsEvent =
  (typeof MissedCallsAnalyticsEvent)[keyof typeof MissedCallsAnalyticsEvent]
