// How the user has left the navigation, for the next time.
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'

export const siteNavAtom = storedAtom<{ isUserCollapsed?: boolean }>(StorageKey.SiteNav, {})
export const reportingNavExpandedAtom = storedAtom(`${StorageKey.SiteNav}:reporting-expanded`, false)
export const hotelsNavExpandedAtom = storedAtom(`${StorageKey.SiteNav}:hotels-expanded`, false)
