/** Cache key of everything about users, on all PBXs. */
export const USERS_QUERY_KEY = ['users']

/** Cache key of the names of a PBX's users. Loading the session fetches them for all screens. */
export const userNamesQueryKey = (pbxId: number) => [...USERS_QUERY_KEY, pbxId]
