/** Analytics events for the realtime connection, in the namespace `ws`. */
export const WebSocketAnalyticsEvent = {
  Connected: 'connected',
  ConnectFailed: 'connect_failed',
  UnexpectedClosure: 'unexpected_closure',
  Reconnect: 'reconnect',
  SilentSocket: 'silent_socket',
  PageResumed: 'page_resumed',
  ClockSkew: 'clock_skew',
  RotationSkipped: 'rotation_skipped',
} as const
export type WebSocketAnalyticsEvent = (typeof WebSocketAnalyticsEvent)[keyof typeof WebSocketAnalyticsEvent]
