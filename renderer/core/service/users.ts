import type { ApiTransport } from '../http/transport'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders } from './route'

export interface UserSummary {
  id: number
  full_name: string
}

/** A role that a user has. */
export interface AssignedRole {
  name: string
  type: string
}

export interface UserRoles {
  roles: AssignedRole[]
  is_superuser: boolean
  is_staff: boolean
}

/** A user of a PBX. Which of the name fields are present depends on the service. */
export interface NamedUser {
  id: number
  uuid?: string
  username?: string
  full_name?: string
  name?: string
  first_name?: string
  last_name?: string
}

/** A role that can be assigned to a user. */
export interface UserRole {
  id: number
  name?: string
  type?: string
  resource_type?: string
}

/** Settings that a user has separately on each PBX. */
interface MembershipSettings {
  sending_fax_email: string | null
  sending_fax_number: string | null
  pin: number | null
  fax_title: string | null
}

/** A PBX that a user belongs to, as part of the user's account. */
export interface PbxMembership extends MembershipSettings {
  id: number
  pbx_id: number
  pbx_name: string
  user_groups?: number[]
  assigned_extension_count?: number
  assigned_device_count?: number
}

/** The account of a user, which is the same on every PBX. */
export interface UserAccount {
  id: number
  username: string
  email: string
  first_name: string
  last_name: string
  name?: string
  /** The name of the role on the service. */
  role: string | null
  is_staff: boolean
  is_superuser: boolean
  is_active: boolean
  last_sign_in_at: string | null
  last_login: string | null
  created_at: string
  updated_at: string
  /** Missing in lists. */
  pbx_users?: PbxMembership[]
}

/** The membership of a user in a PBX. */
export interface PbxUser extends MembershipSettings {
  id: number
  user: UserAccount | null
  user_groups: number[]
}

/** A new account with its first PBX membership. */
export interface NewUser extends Partial<MembershipSettings> {
  first_name: string
  last_name: string
  username: string
  pbx: number
  email?: string
  is_staff?: boolean
  is_superuser?: boolean
  /** The id of a role. */
  role?: number | null
  pbx_user_groups?: number[]
}

export type UserAccountChanges = Partial<Omit<NewUser, 'username' | 'pbx' | keyof MembershipSettings>>

export interface PbxMembershipChanges extends Partial<MembershipSettings> {
  user_groups?: number[]
}

/** A PBX membership for an existing account. */
export interface NewPbxMembership extends PbxMembershipChanges {
  user: number
}

/** A list that the service sends as an array, or in a field called `Name` or `results`. */
type NamedList<Name extends string, Entry> = Entry[] | { [Key in Name | 'results']?: Entry[] }

/** A PBX of a user. Which of the fields are present depends on the release of the service. */
export interface AssignedPbx {
  id?: number | string
  pbx_id?: number | string
  name?: string | null
  pbx_name?: string | null
}

interface UserQuery extends ListQueryParams {
  pbx_id?: number | undefined
}

export interface UserRoutes {
  'GET /users/select/': { query: UserQuery; response: Page<UserSummary> }
  'GET /users/{id}/roles/': { response: UserRoles }
  'GET /app/v1/roles/': { response: NamedList<'roles', UserRole> }
  'GET /app/v2/users/': {
    query: UserQuery & { paginate?: boolean | undefined }
    /** An array if `paginate` is false. */
    response: NamedUser[] | Page<NamedUser>
  }
  'POST /app/v2/users/': { body: NewUser; response: UserAccount }
  'GET /app/v2/users/{id}/': { response: UserAccount }
  'PATCH /app/v2/users/{id}/': { body: UserAccountChanges; response: UserAccount }
  'GET /app/v2/users/{id}/pbxes/': { response: NamedList<'pbxes', AssignedPbx> }
  'GET /app/v2/users/{id}/reset-password/': { response: { reset_url?: string } }
  'GET /app/v1/pbxes/{pbxId}/users/': { query: ListQueryParams; response: Page<PbxUser> }
  'POST /app/v1/pbxes/{pbxId}/users/': { body: NewPbxMembership; response: PbxUser }
  'PATCH /app/v1/pbxes/{pbxId}/users/{userId}/': { body: PbxMembershipChanges; response: PbxUser }
  'DELETE /app/v1/pbxes/{pbxId}/users/{userId}/': {
    /** The id of the user who gets the extensions and devices. */
    query: { reassign_assets_to?: number | undefined }
  }
}

export function createUserApi(transport: ApiTransport) {
  const { call, list, remove, save, send } = createRequestBuilders<UserRoutes>(transport)
  return {
    listSelect: list('GET /users/select/'),
    getPbxUsers: list('GET /app/v2/users/'),
    getUser: call('GET /app/v2/users/{id}/'),
    createUser: send('POST /app/v2/users/'),
    updateUser: save('PATCH /app/v2/users/{id}/'),
    getUserRoles: call('GET /users/{id}/roles/'),
    getUserPbxes: list('GET /app/v2/users/{id}/pbxes/', { name: 'pbxes' }),
    getAvailableRoles: list('GET /app/v1/roles/', { name: 'roles' }),
    listByPbx: list('GET /app/v1/pbxes/{pbxId}/users/'),
    addToPbx: send('POST /app/v1/pbxes/{pbxId}/users/'),
    updatePbxUser: send('PATCH /app/v1/pbxes/{pbxId}/users/{userId}/'),
    removeFromPbx: remove('DELETE /app/v1/pbxes/{pbxId}/users/{userId}/'),
    /** Sends an e-mail immediately although it is a GET request. Never cache, prefetch or retry it. */
    resetPassword: call('GET /app/v2/users/{id}/reset-password/'),
  }
}
