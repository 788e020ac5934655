// The requests to the service, grouped by domain. `createApiFamilies` contains those to the main service, not those to
// the gateway. The gateway is a second host of the service, for hotels, call center agents, schedules, AI call
// summaries, password resets and release e-mails.
import type { ApiTransport } from '../http/transport'
import { type AiConfigurationRoutes, createAiConfigurationApi } from './ai-configuration'
import { type AuthRoutes, createPasswordAndSecureFaxApi } from './auth'
import { type BlockedNumberRoutes, createBlockedNumberApi } from './blocked-numbers'
import type { CallCenterAgentRoutes } from './call-center-agents'
import type { AiCallSummaryRoutes } from './call-reports'
import { type CallRoutes, createCallApi } from './calls'
import { type ContactRoutes, createContactApi } from './contacts'
import { createDeviceApi, type DeviceRoutes } from './devices'
import { createExtensionApi, type ExtensionRoutes } from './extensions'
import { createFaxApi, type FaxRoutes } from './faxes'
import { createHotelApi, type HotelRoutes } from './hotels'
import { createIntegrationAgentApi, type IntegrationAgentRoutes } from './integration-agents'
import { createIntegrationApi, type IntegrationRoutes } from './integrations'
import { createMessagingApi, type MessagingRoutes } from './messaging'
import { createHoldMusicApi, type MusicOnHoldRoutes } from './music-on-hold'
import type { PasswordResetRoutes } from './password-resets'
import { createPbxLocationApi, type PbxLocationRoutes } from './pbx-locations'
import { createPbxApi, type PbxRoutes } from './pbxes'
import { createPhoneNumberApi, type PhoneNumberRoutes } from './phone-numbers'
import { createQueueApi, type QueueRoutes } from './queues'
import type { ReleaseEmailRoutes } from './release-emails'
import { createReportingApi, type ReportingRoutes } from './reporting'
import { createLegacyScheduleApi, type GatewayScheduleRoutes, type LegacyScheduleRoutes } from './schedules'
import { createSoundClipApi, type SoundClipRoutes } from './sound-clips'
import { createStaffPbxSettingsApi, type StaffPbxSettingsRoutes } from './staff-pbx-settings'
import { createSwitchboard, type SwitchboardRoutes } from './switchboard'
import { createPbxSystemSettingsApi, type SystemSettingsRoutes } from './system-settings'
import { createUserGroupApi, type UserGroupRoutes } from './user-groups'
import { createUserApi, type UserRoutes } from './users'
import { createVoicemailApi, type VoicemailRoutes } from './voicemails'
import { createVoipProfileApi, type VoipProfileRoutes } from './voip-profiles'

/** The types of all requests, by method and path: `ServiceRoutes['GET /users/{id}/roles/']['response']`. */
export interface ServiceRoutes
  extends AiConfigurationRoutes,
    AuthRoutes,
    BlockedNumberRoutes,
    AiCallSummaryRoutes,
    CallRoutes,
    ContactRoutes,
    ReleaseEmailRoutes,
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
    StaffPbxSettingsRoutes,
    PhoneNumberRoutes,
    QueueRoutes,
    ReportingRoutes,
    GatewayScheduleRoutes,
    LegacyScheduleRoutes,
    SoundClipRoutes,
    SwitchboardRoutes,
    SystemSettingsRoutes,
    CallCenterAgentRoutes,
    UserGroupRoutes,
    UserRoutes,
    VoicemailRoutes,
    VoipProfileRoutes {}

/**
 * Inferred from the object that `createApiFamilies` returns, so a family added, renamed or removed
 * there changes this type too, and code that uses a removed key stops compiling.
 * `ApiFamilies['calls']['getCall']`, for example, has exactly the type that `createCallApi` gives
 * it. The function therefore can't declare `ApiFamilies` as its return type: the two would refer
 * to each other in a circle.
 */
export type ApiFamilies = ReturnType<typeof createApiFamilies>

/**
 * Hands the same `transport` to each factory, so the families share it and any state it holds.
 * Route keys such as `GET /calls/` name no host, so a wrong transport doesn't show up as a type
 * error here. Listing a route interface in `ServiceRoutes` adds types only:
 * `CallCenterAgentRoutes` is part of it, but its requests come from `createCallCenterAgentApi`,
 * which needs the gateway's transport and isn't called here. A new domain of the main service
 * needs an entry in both places.
 */
export function createApiFamilies(transport: ApiTransport) {
  // Callers reach requests through these keys, which don't always match the factory: `webhooks`
  // holds the integration requests and `schedules` the legacy schedule requests. A family may also
  // cross domains, as `devices` loads users and extension lines for its forms. To trace one
  // request: `calls.getRecentCalls(7)` becomes `GET /call-logs/` with `pbx_id` 7 and `limit` 100.
  // Each call of the function builds a new set of families.
  return {
    auth: createPasswordAndSecureFaxApi(transport),
    pbxes: createPbxApi(transport),
    extensions: createExtensionApi(transport),
    users: createUserApi(transport),
    phoneNumbers: createPhoneNumberApi(transport),
    calls: createCallApi(transport),
    voicemails: createVoicemailApi(transport),
    faxes: createFaxApi(transport),
    messaging: createMessagingApi(transport),
    integrationAgents: createIntegrationAgentApi(transport),
    contacts: createContactApi(transport),
    blockedNumbers: createBlockedNumberApi(transport),
    switchboard: createSwitchboard(transport),
    hotels: createHotelApi(transport),
    devices: createDeviceApi(transport),
    webhooks: createIntegrationApi(transport),
    schedules: createLegacyScheduleApi(transport),
    soundClips: createSoundClipApi(transport),
    musicOnHold: createHoldMusicApi(transport),
    reporting: createReportingApi(transport),
    aiConfiguration: createAiConfigurationApi(transport),
    userGroups: createUserGroupApi(transport),
    systemSettings: createPbxSystemSettingsApi(transport),
    pbxLocations: createPbxLocationApi(transport),
    staffPbxSettings: createStaffPbxSettingsApi(transport),
    queues: createQueueApi(transport),
    voipProfiles: createVoipProfileApi(transport),
  }
}
