// How the user has left the navigation, for the next time.
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asFlag, asObject } from '@/core/storage/stored-shapes'

export const siteNavAtom = storedAtom<{ isUserCollapsed?: boolean }>(
  StorageKey.SiteNav,
  {},
  asObject({}, { isUserCollapsed: asFlag }),
)
export const reportingNavExpandedAtom = storedAtom(`${StorageKey.SiteNav}:reporting-expanded`, false, asFlag)
export const hotelsNavExpandedAtom = storedAtom(`${StorageKey.SiteNav}:hotels-expanded`, false, asFlag)
