/** Cache key of everything about users, on all PBXs. */
export const KEY_OF_USERS = ['users']

/** Cache key of the names of a PBX's users. Loading the session fetches them for all screens. */
export const userNamesQueryKey = (pbxId: number) => [...KEY_OF_USERS, pbxId]
