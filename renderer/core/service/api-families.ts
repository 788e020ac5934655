// Everything that the service can be asked, by domain, over one transport.
import type { ApiTransport } from '../http/transport'
import { type AuthRoutes, createAuth } from './auth'
import { type BlockedNumberRoutes, createBlockedNumbers } from './blocked-numbers'
import { type CallRoutes, createCalls } from './calls'
import { type ContactRoutes, createContacts } from './contacts'
import { createDevices, type DeviceRoutes } from './devices'
import { createExtensions, type ExtensionRoutes } from './extensions'
import { createFaxes, type FaxRoutes } from './faxes'
import { createMessaging, type MessagingRoutes } from './messaging'
import type { PasswordResetRoutes } from './password-resets'
import { createPbxes, type PbxRoutes } from './pbxes'
import { createPhoneNumbers, type PhoneNumberRoutes } from './phone-numbers'
import { createPrefixedClient } from './prefixed-client'
import { createQueues, type QueueRoutes } from './queues'
import { createReporting, type ReportingRoutes } from './reporting'
import { createSchedules, type ScheduleRoutes } from './schedules'
import { createSoundClips, type SoundClipRoutes } from './sound-clips'
import { createSwitchboard, type SwitchboardRoutes } from './switchboard'
import { createSystemSettings, type SystemSettingsRoutes } from './system-settings'
import type { UserAgentRoutes } from './user-agents'
import { createUsers, type UserRoutes } from './users'
import { createVoicemails, type VoicemailRoutes } from './voicemails'
import { createVoipProfiles, type VoipProfileRoutes } from './voip-profiles'

/** Every call with its types, by method and path: `ServiceRoutes['GET /users/{id}/roles/']['answer']`. */
export interface ServiceRoutes
  extends AuthRoutes,
    BlockedNumberRoutes,
    CallRoutes,
    ContactRoutes,
    DeviceRoutes,
    ExtensionRoutes,
    FaxRoutes,
    MessagingRoutes,
    PasswordResetRoutes,
    PbxRoutes,
    PhoneNumberRoutes,
    QueueRoutes,
    ReportingRoutes,
    ScheduleRoutes,
    SoundClipRoutes,
    SwitchboardRoutes,
    SystemSettingsRoutes,
    UserAgentRoutes,
    UserRoutes,
    VoicemailRoutes,
    VoipProfileRoutes {}

export type ApiFamilies = ReturnType<typeof createApiFamilies>

export function createApiFamilies(transport: ApiTransport) {
  return {
    auth: createAuth(transport),
    pbxes: createPbxes(transport),
    extensions: createExtensions(transport),
    users: createUsers(transport),
    phoneNumbers: createPhoneNumbers(transport),
    calls: createCalls(transport),
    voicemails: createVoicemails(transport),
    faxes: createFaxes(transport),
    messaging: createMessaging(transport),
    contacts: createContacts(transport),
    blockedNumbers: createBlockedNumbers(transport),
    switchboard: createSwitchboard(transport),
    hotels: transport,
    devices: createDevices(transport),
    webhooks: transport,
    schedules: createSchedules(transport),
    soundClips: createSoundClips(transport),
    musicOnHold: transport,
    reporting: createReporting(transport),
    aiConfiguration: createPrefixedClient(transport, '/app/v1/ai-configuration'),
    userGroups: transport,
    systemSettings: createSystemSettings(transport),
    pbxLocations: transport,
    queues: createQueues(transport),
    voipProfiles: createVoipProfiles(transport),
  }
}
