import { USERS_QUERY_KEY } from '@/core/cache/query-keys'

/** Cache key of the names of a PBX's users. Loading the session fetches them for all screens. */
export const userNamesQueryKey = (pbxId: number) => [...USERS_QUERY_KEY, pbxId]
