/** What is switched on and off from afar, for each user. */
export const FeatureFlag = {
  PosthogCaptureEnabled: 'posthog-capture-enabled',
  ReportingQueueMetrics: 'reporting-queue-metrics',
  ReleaseNotifications: 'release-notifications-ui',
  OrphanedCallCleanup: 'orphaned-call-cleanup',
  WebphoneSingleCallAudioBypass: 'webphone-single-call-audio-bypass',
  Announcements: 'announcements',
  PasswordResetCsEnabled: 'password-reset-cs-enabled',
} as const
export type FeatureFlag = (typeof FeatureFlag)[keyof typeof FeatureFlag]

interface FeatureFlagState {
  /** The flags of this user have been loaded. */
  isReady: boolean
  isEnabled: boolean
}

const NOT_LOADED: FeatureFlagState = { isReady: false, isEnabled: false }

/** Every flag is off until the flags are loaded, which waits for the analytics client. */
export function useFeatureFlag(_flag: FeatureFlag): FeatureFlagState {
  return NOT_LOADED
}
