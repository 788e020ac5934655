// The first parts of query keys, which match the records of all PBXs. `core/records/changes.ts` defines which queries
// are refetched after a change.

export const CALL_CENTER_AGENTS_QUERY_KEY = ['agentStatuses']
export const AUDIO_TRACKS_QUERY_KEY = ['mohAudioTracks']
export const CONTACTS_QUERY_KEY = ['contacts']
export const CUSTOM_STATUSES_QUERY_KEY = ['customStatuses']
export const DEVICES_QUERY_KEY = ['devices']
export const EXTENSIONS_QUERY_KEY = ['extensions']
export const INTEGRATION_QUERY_KEY = ['webhook']
export const INTEGRATIONS_QUERY_KEY = ['webhooks']
export const LINES_QUERY_KEY = ['pbx_line_extensions']
export const LOCATIONS_QUERY_KEY = ['pbxLocations']
export const MESSAGE_GROUP_MEMBERS_QUERY_KEY = ['messagingGroupMembers']
export const MESSAGE_GROUPS_QUERY_KEY = ['messagingGroups']
/** The message groups that the user belongs to. */
export const OWN_MESSAGE_GROUPS_QUERY_KEY = ['messageGroups']
export const PBX_SETUP_QUERY_KEY = ['pbxV2Edit']
/** Single phone numbers. */
export const PHONE_NUMBER_QUERY_KEY = ['phoneNumber']
/** Lists of phone numbers. */
export const PHONE_NUMBERS_QUERY_KEY = ['phoneNumbers']
export const PLAYLISTS_QUERY_KEY = ['mohPlaylists']
export const SCHEDULES_QUERY_KEY = ['schedules']
export const SOUND_CLIPS_QUERY_KEY = ['soundClips']
/** The system settings as the staff of the service edit them. */
export const STAFF_SYSTEM_SETTINGS_QUERY_KEY = ['pbxSystemSettingsV2']
export const SWITCHBOARDS_QUERY_KEY = ['switchboards']
export const SYSTEM_SETTINGS_QUERY_KEY = ['systemSettings']
/** Accounts of single users, with their memberships. */
export const USER_ACCOUNTS_QUERY_KEY = ['users', 'accounts']
export const USER_GROUPS_QUERY_KEY = ['userGroups']
/** Everything about users. */
export const USERS_QUERY_KEY = ['users']
