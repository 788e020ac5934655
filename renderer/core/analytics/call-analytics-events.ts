/** Analytics events for transcripts and other call analytics, in the namespace `ca`. */
export const CallAnalyticsEvent = {
  TranscriptionSelected: 'transcription_selected',
} as const
export type CallAnalyticsEvent = (typeof CallAnalyticsEvent)[keyof typeof CallAnalyticsEvent]
