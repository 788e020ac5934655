import type { TypedEventName } from './event-bus'

/** The authentication state of this page, which is also stored in local storage. */
export interface AuthData {
  appSessionJwts?: { access_token: string; refresh_token: string }
  validationToken?: { token: string }
  session?: { token: { key: string } }
  _isRefreshingAuth?: boolean
  _lastRefreshAttempt?: number | undefined
  _refreshAttemptCount?: number
}

/** The part of the auth data that has changed. */
export const AuthUpdateType = {
  ValidationToken: 'validationToken',
  AppSessionJwt: 'appSessionJwt',
  Session: 'session',
} as const
export type AuthUpdateType = (typeof AuthUpdateType)[keyof typeof AuthUpdateType]

interface AuthDataUpdate {
  newAuthState: AuthData
  updateType: AuthUpdateType
  /** Whether another window refreshed the tokens. The time of the refresh is unknown then. */
  isFromOtherWindow?: boolean
}

interface AuthEvents {
  USER_AUTH_DATA_CLEARED: TypedEventName<undefined>
  USER_AUTH_DATA_UPDATED: TypedEventName<AuthDataUpdate>
  USER_LOGGED_OUT: TypedEventName<undefined>
  USER_LOGGED_IN: TypedEventName<undefined>
  USER_SESSION_DEPENDENCIES_SET: TypedEventName<undefined>
}

export const AuthEventType: AuthEvents = {
  USER_AUTH_DATA_CLEARED: 'USER_AUTH_DATA_CLEARED',
  USER_AUTH_DATA_UPDATED: 'USER_AUTH_DATA_UPDATED',
  USER_LOGGED_OUT: 'USER_LOGGED_OUT',
  USER_LOGGED_IN: 'USER_LOGGED_IN',
  USER_SESSION_DEPENDENCIES_SET: 'USER_SESSION_DEPENDENCIES_SET',
}
