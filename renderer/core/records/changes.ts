// Refetches what shows a record of the administration after the record has changed.
import type { QueryKey } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import {
  CALL_CENTER_AGENTS_KEY_PREFIX,
  CONTACTS_KEY_PREFIX,
  CUSTOM_STATUSES_KEY_PREFIX,
  DEVICES_KEY_PREFIX,
  EXTENSIONS_KEY_PREFIX,
  HOLD_MUSIC_TRACKS_KEY_PREFIX,
  INTEGRATION_DETAILS_KEY_PREFIX,
  INTEGRATION_LISTS_KEY_PREFIX,
  LINES_KEY_PREFIX,
  LOCATIONS_KEY_PREFIX,
  MESSAGE_GROUP_MEMBERS_KEY_PREFIX,
  MESSAGE_GROUPS_KEY_PREFIX,
  OWN_MESSAGE_GROUPS_KEY_PREFIX,
  PHONE_NUMBER_DETAILS_KEY_PREFIX,
  PHONE_NUMBER_LISTS_KEY_PREFIX,
  PLAYLISTS_KEY_PREFIX,
  SCHEDULES_KEY_PREFIX,
  SOUND_CLIPS_KEY_PREFIX,
  STAFF_PBX_RECORD_KEY_PREFIX,
  STAFF_PBX_SYSTEM_SETTINGS_KEY_PREFIX,
  SWITCHBOARDS_KEY_PREFIX,
  SYSTEM_SETTINGS_KEY_PREFIX,
  USER_ACCOUNTS_KEY_PREFIX,
  USER_GROUPS_KEY_PREFIX,
  USERS_KEY_PREFIX,
} from '@/core/cache/query-keys'
import type { ApiResponse } from '@/core/http/api-response'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { refetchOwnLines } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { getCurrentPbxId } from '@/core/session/user-session-record'

/** For each kind of record, the beginnings of the keys of all queries that contain it. */
const QUERY_KEYS_BY_KIND = {
  agent: [CALL_CENTER_AGENTS_KEY_PREFIX],
  audioTrack: [HOLD_MUSIC_TRACKS_KEY_PREFIX, PLAYLISTS_KEY_PREFIX],
  customStatus: [CUSTOM_STATUSES_KEY_PREFIX, CALL_CENTER_AGENTS_KEY_PREFIX],
  device: [DEVICES_KEY_PREFIX, USER_ACCOUNTS_KEY_PREFIX],
  extension: [
    EXTENSIONS_KEY_PREFIX,
    LINES_KEY_PREFIX,
    CONTACTS_KEY_PREFIX,
    PHONE_NUMBER_LISTS_KEY_PREFIX,
    PHONE_NUMBER_DETAILS_KEY_PREFIX,
    LOCATIONS_KEY_PREFIX,
    MESSAGE_GROUP_MEMBERS_KEY_PREFIX,
    DEVICES_KEY_PREFIX,
    SWITCHBOARDS_KEY_PREFIX,
    SYSTEM_SETTINGS_KEY_PREFIX,
    STAFF_PBX_SYSTEM_SETTINGS_KEY_PREFIX,
    USER_ACCOUNTS_KEY_PREFIX,
  ],
  integration: [INTEGRATION_DETAILS_KEY_PREFIX, INTEGRATION_LISTS_KEY_PREFIX],
  location: [LOCATIONS_KEY_PREFIX, EXTENSIONS_KEY_PREFIX, LINES_KEY_PREFIX],
  messageGroup: [
    MESSAGE_GROUPS_KEY_PREFIX,
    OWN_MESSAGE_GROUPS_KEY_PREFIX,
    PHONE_NUMBER_LISTS_KEY_PREFIX,
    PHONE_NUMBER_DETAILS_KEY_PREFIX,
  ],
  messageGroupMember: [
    MESSAGE_GROUP_MEMBERS_KEY_PREFIX,
    MESSAGE_GROUPS_KEY_PREFIX,
    OWN_MESSAGE_GROUPS_KEY_PREFIX,
  ],
  phoneNumber: [
    PHONE_NUMBER_LISTS_KEY_PREFIX,
    PHONE_NUMBER_DETAILS_KEY_PREFIX,
    LOCATIONS_KEY_PREFIX,
    MESSAGE_GROUPS_KEY_PREFIX,
    OWN_MESSAGE_GROUPS_KEY_PREFIX,
  ],
  playlist: [PLAYLISTS_KEY_PREFIX, SYSTEM_SETTINGS_KEY_PREFIX, STAFF_PBX_SYSTEM_SETTINGS_KEY_PREFIX],
  schedule: [SCHEDULES_KEY_PREFIX],
  soundClip: [SOUND_CLIPS_KEY_PREFIX],
  switchboard: [SWITCHBOARDS_KEY_PREFIX],
  systemSettings: [
    SYSTEM_SETTINGS_KEY_PREFIX,
    STAFF_PBX_SYSTEM_SETTINGS_KEY_PREFIX,
    STAFF_PBX_RECORD_KEY_PREFIX,
    PLAYLISTS_KEY_PREFIX,
  ],
  user: [USERS_KEY_PREFIX, USER_GROUPS_KEY_PREFIX, EXTENSIONS_KEY_PREFIX, DEVICES_KEY_PREFIX],
  userGroup: [USER_GROUPS_KEY_PREFIX, USER_ACCOUNTS_KEY_PREFIX],
} satisfies Record<string, readonly QueryKey[]>

type RecordKind = keyof typeof QUERY_KEYS_BY_KIND

/**
 * Returns the data of the response to a change, or throws the failed response. In both cases, refetches what shows
 * records of this kind: a colleague's change may have caused the failure, or only the response was lost.
 */
export async function changeRecord<Data>(
  kind: RecordKind,
  request: Promise<ApiResponse<Data>>,
): Promise<Data> {
  try {
    return unwrapResponse(await request)
  } finally {
    void invalidateRecords(kind)
  }
}

/** Marks everything that shows records of a kind as stale. Resolves once the queries in use have been refetched. */
export async function invalidateRecords(kind: RecordKind): Promise<void> {
  const refetched = QUERY_KEYS_BY_KIND[kind].map(queryKey => queryClient.invalidateQueries({ queryKey }))
  const pbxId = getCurrentPbxId()
  if (kind === 'extension' && pbxId !== undefined) refetched.push(refetchOwnLines(getApiFamilies(), pbxId))
  await Promise.all(refetched)
}
