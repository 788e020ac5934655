// The first parts of query keys, which match the records of all PBXs. `core/records/changes.ts` defines which queries
// are refetched after a change.

export const CALL_CENTER_AGENTS_KEY_PREFIX = ['agentStatuses']
export const HOLD_MUSIC_TRACKS_KEY_PREFIX = ['mohAudioTracks']
export const CONTACTS_KEY_PREFIX = ['contacts']
export const CUSTOM_STATUSES_KEY_PREFIX = ['customStatuses']
export const DEVICES_KEY_PREFIX = ['devices']
export const EXTENSIONS_KEY_PREFIX = ['extensions']
export const INTEGRATION_DETAILS_KEY_PREFIX = ['webhook']
export const INTEGRATION_LISTS_KEY_PREFIX = ['webhooks']
export const LINES_KEY_PREFIX = ['pbx_line_extensions']
export const LOCATIONS_KEY_PREFIX = ['pbxLocations']
export const MESSAGE_GROUP_MEMBERS_KEY_PREFIX = ['messagingGroupMembers']
/** All message groups of a PBX, as administrators see them. The lists of the user's own groups have another key. */
export const MESSAGE_GROUPS_KEY_PREFIX = ['messagingGroups']
/** The message groups that the user belongs to. */
export const OWN_MESSAGE_GROUPS_KEY_PREFIX = ['messageGroups']
/** The record of the PBX itself, as the staff of the service edit it. */
export const STAFF_PBX_RECORD_KEY_PREFIX = ['pbxV2Edit']
/** Single phone numbers. */
export const PHONE_NUMBER_DETAILS_KEY_PREFIX = ['phoneNumber']
/** Lists of phone numbers. */
export const PHONE_NUMBER_LISTS_KEY_PREFIX = ['phoneNumbers']
export const PLAYLISTS_KEY_PREFIX = ['mohPlaylists']
export const SCHEDULES_KEY_PREFIX = ['schedules']
export const SOUND_CLIPS_KEY_PREFIX = ['soundClips']
/** The system settings as the staff of the service edit them. */
export const STAFF_PBX_SYSTEM_SETTINGS_KEY_PREFIX = ['pbxSystemSettingsV2']
export const SWITCHBOARDS_KEY_PREFIX = ['switchboards']
export const SYSTEM_SETTINGS_KEY_PREFIX = ['systemSettings']
/** Accounts of single users, with their memberships. */
export const USER_ACCOUNTS_KEY_PREFIX = ['users', 'accounts']
export const USER_GROUPS_KEY_PREFIX = ['userGroups']
/** Everything about users. */
export const USERS_KEY_PREFIX = ['users']
