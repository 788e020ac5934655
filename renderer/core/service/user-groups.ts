import type { ApiTransport } from '../http/transport'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders } from './route'

/** Whether members can make calls of a certain kind. 0: no. 1: yes. 2: after entering a PIN. */
export type CallPermissionState = 0 | 1 | 2
type Switch = 0 | 1

/** The phone permissions of the members of a group. */
export interface GroupPermissions {
  internal_access: CallPermissionState
  local_access: CallPermissionState
  domestic_long_distance_access: CallPermissionState
  international_access: CallPermissionState
  toll_numbers_access: CallPermissionState
  malicious_area_codes_access: Switch
  super_access: Switch
  eavesdropping_access: Switch
  prompt_recording_access: Switch
}

export const NO_GROUP_PERMISSIONS: GroupPermissions = {
  internal_access: 0,
  local_access: 0,
  domestic_long_distance_access: 0,
  international_access: 0,
  toll_numbers_access: 0,
  malicious_area_codes_access: 0,
  super_access: 0,
  eavesdropping_access: 0,
  prompt_recording_access: 0,
}

/** The fields of a group that administrators can change. */
export interface UserGroupFields extends GroupPermissions {
  name: string
  /** The ids of user accounts, not of PBX memberships. */
  users: number[]
}

export interface UserGroup extends UserGroupFields {
  id: number
  pbx_id: number
  /** Whether the service created the group and manages its name and members. */
  auto_generated: boolean
  /** Whether the group is for texts. Such a group has no phone permissions. */
  is_message_group: boolean
}

export interface UserGroupRoutes {
  'GET /app/v1/pbxes/{pbxId}/user-groups/': { query: ListQueryParams; response: Page<UserGroup> }
  'POST /app/v1/pbxes/{pbxId}/user-groups/': { body: UserGroupFields; response: UserGroup }
  'GET /app/v1/pbxes/{pbxId}/user-groups/{id}/': { response: UserGroup }
  'PATCH /app/v1/pbxes/{pbxId}/user-groups/{id}/': { body: Partial<UserGroupFields>; response: UserGroup }
  'DELETE /app/v1/pbxes/{pbxId}/user-groups/{id}/': unknown
}

/** Adds the list of users, which may be missing if a group has none. */
function completeGroup(group: UserGroup): UserGroup {
  return { ...group, users: group.users ?? [] }
}

export function createUserGroupApi(transport: ApiTransport) {
  const { call, list, remove, save, send } = createRequestBuilders<UserGroupRoutes>(transport)
  return {
    getUserGroups: list('GET /app/v1/pbxes/{pbxId}/user-groups/', { complete: completeGroup }),
    getUserGroup: call('GET /app/v1/pbxes/{pbxId}/user-groups/{id}/', { complete: completeGroup }),
    createUserGroup: send('POST /app/v1/pbxes/{pbxId}/user-groups/'),
    updateUserGroup: save('PATCH /app/v1/pbxes/{pbxId}/user-groups/{id}/'),
    deleteUserGroup: remove('DELETE /app/v1/pbxes/{pbxId}/user-groups/{id}/'),
  }
}
