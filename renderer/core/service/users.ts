import type { ApiTransport } from '../http/transport'
import type { ListQuery, Page } from './paging'
import { createOperations } from './route'

export interface UserSummary {
  id: number
  full_name: string
}

export interface UserRoles {
  roles: { name: string; type: string }[]
  is_superuser: boolean
  is_staff: boolean
}

interface UserQuery extends ListQuery {
  pbx_id?: number | undefined
}

export interface UserRoutes {
  'GET /users/select/': { query: UserQuery; answer: Page<UserSummary> }
  'GET /users/{id}/roles/': { answer: UserRoles }
  'GET /app/v1/roles/': unknown
  'GET /app/v2/users/': { query: UserQuery & { paginate?: boolean | undefined } }
  'POST /app/v2/users/': { body: object }
  'GET /app/v2/users/{id}/': unknown
  'PATCH /app/v2/users/{id}/': { body: object }
  'GET /app/v2/users/{id}/pbxes/': unknown
  'GET /app/v2/users/{id}/reset-password/': unknown
  'GET /app/v1/pbxes/{pbxId}/users/': { query: ListQuery }
  'POST /app/v1/pbxes/{pbxId}/users/': { body: object }
  'PATCH /app/v1/pbxes/{pbxId}/users/{userId}/': { body: object }
  'DELETE /app/v1/pbxes/{pbxId}/users/{userId}/': unknown
}

export function createUsers(transport: ApiTransport) {
  const { call, find, send } = createOperations<UserRoutes>(transport)
  return {
    listSelect: find('GET /users/select/'),
    getPbxUsers: find('GET /app/v2/users/'),
    getUser: call('GET /app/v2/users/{id}/'),
    createUser: send('POST /app/v2/users/'),
    updateUser: send('PATCH /app/v2/users/{id}/'),
    getUserRoles: call('GET /users/{id}/roles/'),
    getUserPbxes: call('GET /app/v2/users/{id}/pbxes/'),
    getAvailableRoles: call('GET /app/v1/roles/'),
    listByPbx: find('GET /app/v1/pbxes/{pbxId}/users/'),
    addToPbx: send('POST /app/v1/pbxes/{pbxId}/users/'),
    updatePbxUser: send('PATCH /app/v1/pbxes/{pbxId}/users/{userId}/'),
    removeFromPbx: call('DELETE /app/v1/pbxes/{pbxId}/users/{userId}/'),
    /** Sends the e-mail at once, though it is a GET: never cache, prefetch or retry it. */
    resetPassword: call('GET /app/v2/users/{id}/reset-password/'),
  }
}
