// The functions that send analytics events, errors, traces and logs.
import { useMemo } from 'react'
import { addBreadcrumb, captureException, getSessionId, traceSpan } from '../logging/crash-reports'
import { type CloudWatchLogMetadata, Logger } from '../logging/logger'
import type { AuthAnalyticsEvent } from './authentication-events'
import type { CallAnalyticsEvent } from './call-analytics-events'
import { type AnalyticsFields, captureAnalyticsEvent } from './captured-events'
import type { ContactsAnalyticsEvent } from './contacts-events'
import type { DesktopUpdateAnalyticsEvent } from './desktop-update-events'
import type { FaxAnalyticsEvent } from './fax-events'
import type { MessagingAnalyticsEvent } from './messaging-events'
import type { MissedCallsAnalyticsEvent } from './missed-calls-events'
import type { SharedAnalyticsEvent } from './shared-events'
import type { SipClientAnalyticsEvent } from './sip-client-events'
import type { VoicemailAnalyticsEvent } from './voicemail-events'
import type { WebPhoneAnalyticsEvent } from './web-phone-events'
import type { WebSocketAnalyticsEvent } from './web-socket-events'

/** The prefixes of event names. */
export const AnalyticsNamespace = {
  SIP_CLIENT: 'sipc',
  VOICEMAIL: 'vm',
  FAXING: 'fax',
  CONTACTS: 'contacts',
  CALL_ANALYTICS: 'ca',
  WEB_PHONE: 'wp',
  MESSAGING: 'msg',
  AUTHENTICATION: 'auth',
  SHARED: 'shared',
  WEB_SOCKET: 'ws',
  MISSED_CALLS: 'mc',
  DESKTOP: 'desktop',
} as const
export type AnalyticsNamespace = (typeof AnalyticsNamespace)[keyof typeof AnalyticsNamespace]

/** The events of each namespace. */
interface EventsByNamespace {
  /**
   * The keys are the values of `AnalyticsNamespace`, such as 'msg', not its property names. A
   * namespace without an entry here makes `EventsByNamespace[Namespace]` fail to compile.
   */
  msg: MessagingAnalyticsEvent
  vm: VoicemailAnalyticsEvent
  contacts: ContactsAnalyticsEvent
  desktop: DesktopUpdateAnalyticsEvent
  mc: MissedCallsAnalyticsEvent
  ca: CallAnalyticsEvent
  auth: AuthAnalyticsEvent
  fax: FaxAnalyticsEvent
  shared: SharedAnalyticsEvent
  sipc: SipClientAnalyticsEvent
  wp: WebPhoneAnalyticsEvent
  ws: WebSocketAnalyticsEvent
}

/** Tracks events of a single namespace. */
export class AnalyticsTracker<Namespace extends AnalyticsNamespace> {
  constructor(private readonly namespace: Namespace) {}

  /**
   * The event is checked against the union of this tracker's namespace: 'slctd' compiles for
   * `contacts`, but not for `vm`. The prefix is added here, so callers pass 'link_copied' to get
   * `vm_link_copied`.
   */
  track(event: EventsByNamespace[Namespace], fields?: AnalyticsFields): void {
    captureAnalyticsEvent(`${this.namespace}_${event}`, fields)
  }
}

/** Returns an object with a `track` function for a namespace. It stays the same object between renders. */
export function useAnalytics<Namespace extends AnalyticsNamespace>(namespace: Namespace) {
  // Depends on the namespace alone, so effects can list `track` as a dependency without running
  // again after each render. A different namespace gives a new object.
  return useMemo(() => {
    const tracker = new AnalyticsTracker(namespace)
    return {
      // An arrow function, so that components can destructure `track`. The method of the class
      // reads `this.namespace` and would fail if it were detached from its tracker.
      track: (event: EventsByNamespace[Namespace], fields?: AnalyticsFields) => tracker.track(event, fields),
    }
  }, [namespace])
}

/**
 * Works outside of components, where the hook can't be called.
 */
export const telemetry = {
  // A tracker holds nothing but its namespace, so creating one for each call loses no state.
  track: <Namespace extends AnalyticsNamespace>(
    namespace: Namespace,
    event: EventsByNamespace[Namespace],
    fields?: AnalyticsFields,
  ): void => new AnalyticsTracker(namespace).track(event, fields),
  // `value` comes after the spread, so it wins over a field of the same name. The name gets no
  // prefix: `metric('startup', 120)` captures `startup` with `{ value: 120 }`.
  metric: (name: string, value: number, fields?: AnalyticsFields): void =>
    captureAnalyticsEvent(name, { ...fields, value }),
  error: captureException,
  trace: traceSpan,
  log: new Logger('app'),
  logger: (tag: string, metadata?: CloudWatchLogMetadata): Logger => new Logger(tag, metadata),
  sessionId: getSessionId,
  sentry: { addBreadcrumb },
}
