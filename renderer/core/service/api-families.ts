// All requests to the service, grouped by domain. They share one transport.

import type { ApiTransport } from '../http/transport'
import { type AiConfigurationRoutes, createAiConfiguration } from './ai-configuration'
import { type AuthRoutes, createAuth } from './auth'
import { type BlockedNumberRoutes, createBlockedNumbers } from './blocked-numbers'
import type { CallReportRoutes } from './call-reports'
import { type CallRoutes, createCalls } from './calls'
import { type ContactRoutes, createContacts } from './contacts'
import type { DesktopNotificationRoutes } from './desktop-notifications'
import { createDevices, type DeviceRoutes } from './devices'
import { createExtensions, type ExtensionRoutes } from './extensions'
import { createFaxes, type FaxRoutes } from './faxes'
import { createHotels, type HotelRoutes } from './hotels'
import { createIntegrationAgents, type IntegrationAgentRoutes } from './integration-agents'
import { createIntegrations, type IntegrationRoutes } from './integrations'
import { createMessaging, type MessagingRoutes } from './messaging'
import { createMusicOnHold, type MusicOnHoldRoutes } from './music-on-hold'
import type { PasswordResetRoutes } from './password-resets'
import { createPbxLocations, type PbxLocationRoutes } from './pbx-locations'
import { createPbxSetup, type PbxSetupRoutes } from './pbx-setup'
import { createPbxes, type PbxRoutes } from './pbxes'
import { createPhoneNumbers, type PhoneNumberRoutes } from './phone-numbers'
import { createQueues, type QueueRoutes } from './queues'
import { createReporting, type ReportingRoutes } from './reporting'
import { createSchedules, type ScheduleAssetRoutes, type ScheduleRoutes } from './schedules'
import { createSoundClips, type SoundClipRoutes } from './sound-clips'
import { createSwitchboard, type SwitchboardRoutes } from './switchboard'
import { createSystemSettings, type SystemSettingsRoutes } from './system-settings'
import type { UserAgentRoutes } from './user-agents'
import { createUserGroups, type UserGroupRoutes } from './user-groups'
import { createUsers, type UserRoutes } from './users'
import { createVoicemails, type VoicemailRoutes } from './voicemails'
import { createVoipProfiles, type VoipProfileRoutes } from './voip-profiles'

/** The types of all requests, by method and path: `ServiceRoutes['GET /users/{id}/roles/']['answer']`. */
export interface ServiceRoutes
  extends AiConfigurationRoutes,
    AuthRoutes,
    BlockedNumberRoutes,
    CallReportRoutes,
    CallRoutes,
    ContactRoutes,
    DesktopNotificationRoutes,
    DeviceRoutes,
    ExtensionRoutes,
    FaxRoutes,
    HotelRoutes,
    IntegrationAgentRoutes,
    IntegrationRoutes,
    MessagingRoutes,
    MusicOnHoldRoutes,
    PasswordResetRoutes,
    PbxLocationRoutes,
    PbxRoutes,
    PbxSetupRoutes,
    PhoneNumberRoutes,
    QueueRoutes,
    ReportingRoutes,
    ScheduleAssetRoutes,
    ScheduleRoutes,
    SoundClipRoutes,
    SwitchboardRoutes,
    SystemSettingsRoutes,
    UserAgentRoutes,
    UserGroupRoutes,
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
    integrationAgents: createIntegrationAgents(transport),
    contacts: createContacts(transport),
    blockedNumbers: createBlockedNumbers(transport),
    switchboard: createSwitchboard(transport),
    hotels: createHotels(transport),
    devices: createDevices(transport),
    webhooks: createIntegrations(transport),
    schedules: createSchedules(transport),
    soundClips: createSoundClips(transport),
    musicOnHold: createMusicOnHold(transport),
    reporting: createReporting(transport),
    aiConfiguration: createAiConfiguration(transport),
    userGroups: createUserGroups(transport),
    systemSettings: createSystemSettings(transport),
    pbxLocations: createPbxLocations(transport),
    pbxSetup: createPbxSetup(transport),
    queues: createQueues(transport),
    voipProfiles: createVoipProfiles(transport),
  }
}
