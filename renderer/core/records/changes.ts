// Refetches what shows a record of the administration after the record has changed.
import type { QueryKey } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import {
  AUDIO_TRACKS_QUERY_KEY,
  CALL_CENTER_AGENTS_QUERY_KEY,
  CONTACTS_QUERY_KEY,
  CUSTOM_STATUSES_QUERY_KEY,
  DEVICES_QUERY_KEY,
  EXTENSIONS_QUERY_KEY,
  INTEGRATION_QUERY_KEY,
  INTEGRATIONS_QUERY_KEY,
  LINES_QUERY_KEY,
  LOCATIONS_QUERY_KEY,
  MESSAGE_GROUP_MEMBERS_QUERY_KEY,
  MESSAGE_GROUPS_QUERY_KEY,
  OWN_MESSAGE_GROUPS_QUERY_KEY,
  PBX_SETUP_QUERY_KEY,
  PHONE_NUMBER_QUERY_KEY,
  PHONE_NUMBERS_QUERY_KEY,
  PLAYLISTS_QUERY_KEY,
  SCHEDULES_QUERY_KEY,
  SOUND_CLIPS_QUERY_KEY,
  STAFF_SYSTEM_SETTINGS_QUERY_KEY,
  SWITCHBOARDS_QUERY_KEY,
  SYSTEM_SETTINGS_QUERY_KEY,
  USER_ACCOUNTS_QUERY_KEY,
  USER_GROUPS_QUERY_KEY,
  USERS_QUERY_KEY,
} from '@/core/cache/query-keys'
import type { ApiResponse } from '@/core/http/api-response'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { refetchOwnLines } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { getCurrentPbxId } from '@/core/session/user-session-record'

/** For each kind of record, the beginnings of the keys of all queries that contain it. */
const QUERY_KEYS_BY_KIND = {
  agent: [CALL_CENTER_AGENTS_QUERY_KEY],
  audioTrack: [AUDIO_TRACKS_QUERY_KEY, PLAYLISTS_QUERY_KEY],
  customStatus: [CUSTOM_STATUSES_QUERY_KEY, CALL_CENTER_AGENTS_QUERY_KEY],
  device: [DEVICES_QUERY_KEY, USER_ACCOUNTS_QUERY_KEY],
  extension: [
    EXTENSIONS_QUERY_KEY,
    LINES_QUERY_KEY,
    CONTACTS_QUERY_KEY,
    PHONE_NUMBERS_QUERY_KEY,
    PHONE_NUMBER_QUERY_KEY,
    LOCATIONS_QUERY_KEY,
    MESSAGE_GROUP_MEMBERS_QUERY_KEY,
    DEVICES_QUERY_KEY,
    SWITCHBOARDS_QUERY_KEY,
    SYSTEM_SETTINGS_QUERY_KEY,
    STAFF_SYSTEM_SETTINGS_QUERY_KEY,
    USER_ACCOUNTS_QUERY_KEY,
  ],
  integration: [INTEGRATION_QUERY_KEY, INTEGRATIONS_QUERY_KEY],
  location: [LOCATIONS_QUERY_KEY, EXTENSIONS_QUERY_KEY, LINES_QUERY_KEY],
  messageGroup: [
    MESSAGE_GROUPS_QUERY_KEY,
    OWN_MESSAGE_GROUPS_QUERY_KEY,
    PHONE_NUMBERS_QUERY_KEY,
    PHONE_NUMBER_QUERY_KEY,
  ],
  messageGroupMember: [
    MESSAGE_GROUP_MEMBERS_QUERY_KEY,
    MESSAGE_GROUPS_QUERY_KEY,
    OWN_MESSAGE_GROUPS_QUERY_KEY,
  ],
  phoneNumber: [
    PHONE_NUMBERS_QUERY_KEY,
    PHONE_NUMBER_QUERY_KEY,
    LOCATIONS_QUERY_KEY,
    MESSAGE_GROUPS_QUERY_KEY,
    OWN_MESSAGE_GROUPS_QUERY_KEY,
  ],
  playlist: [PLAYLISTS_QUERY_KEY, SYSTEM_SETTINGS_QUERY_KEY, STAFF_SYSTEM_SETTINGS_QUERY_KEY],
  schedule: [SCHEDULES_QUERY_KEY],
  soundClip: [SOUND_CLIPS_QUERY_KEY],
  switchboard: [SWITCHBOARDS_QUERY_KEY],
  systemSettings: [
    SYSTEM_SETTINGS_QUERY_KEY,
    STAFF_SYSTEM_SETTINGS_QUERY_KEY,
    PBX_SETUP_QUERY_KEY,
    PLAYLISTS_QUERY_KEY,
  ],
  user: [USERS_QUERY_KEY, USER_GROUPS_QUERY_KEY, EXTENSIONS_QUERY_KEY, DEVICES_QUERY_KEY],
  userGroup: [USER_GROUPS_QUERY_KEY, USER_ACCOUNTS_QUERY_KEY],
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
