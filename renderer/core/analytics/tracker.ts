// What people do and what fails, told to whoever counts or reads it.
import { captureException, getSessionId } from '../logging/crash-reports'
import { type CloudWatchLogMetadata, Logger } from '../logging/logger'
import type { AuthAnalyticsEvent } from './authentication-events'
import { type AnalyticsFields, captureAnalyticsEvent } from './captured-events'
import type { FaxAnalyticsEvent } from './fax-events'
import type { SharedAnalyticsEvent } from './shared-events'
import type { SipClientAnalyticsEvent } from './sip-client-events'
import type { WebPhoneAnalyticsEvent } from './web-phone-events'
import type { WebSocketAnalyticsEvent } from './web-socket-events'

/** Who tracks: the first part of every event's name. */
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

/** A namespace with a list of events takes no other. */
interface ListedEvents {
  auth: AuthAnalyticsEvent
  fax: FaxAnalyticsEvent
  shared: SharedAnalyticsEvent
  sipc: SipClientAnalyticsEvent
  wp: WebPhoneAnalyticsEvent
  ws: WebSocketAnalyticsEvent
}
type EventOf<Namespace> = Namespace extends keyof ListedEvents ? ListedEvents[Namespace] : string

/** For whoever tracks much in one namespace. */
export class AnalyticsTracker<Namespace extends AnalyticsNamespace> {
  constructor(private readonly namespace: Namespace) {}

  track(event: EventOf<Namespace>, fields?: AnalyticsFields): void {
    captureAnalyticsEvent(`${this.namespace}_${event}`, fields)
  }
}

export const telemetry = {
  track: <Namespace extends AnalyticsNamespace>(
    namespace: Namespace,
    event: EventOf<Namespace>,
    fields?: AnalyticsFields,
  ): void => new AnalyticsTracker(namespace).track(event, fields),
  metric: (name: string, value: number, fields?: AnalyticsFields): void =>
    captureAnalyticsEvent(name, { ...fields, value }),
  error: captureException,
  log: new Logger('app'),
  logger: (tag: string, metadata?: CloudWatchLogMetadata): Logger => new Logger(tag, metadata),
  sessionId: getSessionId,
}
