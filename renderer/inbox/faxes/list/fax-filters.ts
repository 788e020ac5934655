// Filters of the fax list. They are stored for the next visit, but a selected machine only applies to its own PBX.
import { useAtom } from 'jotai'
import { DirectionFilter } from '@/core/service/list-filters'
import { useUserSession } from '@/core/session/use-user-session'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import {
  createStoredEnumParser,
  createStoredObjectParser,
  parseStoredNumber,
  type StoredValueParser,
} from '@/core/storage/stored-value-parsers'

export const ALL = 'all'

export interface FaxFilterValues {
  directionFilter: DirectionFilter
  /** A number is the id of a virtual fax machine. */
  extensionFilter: typeof ALL | number
  statusFilter: typeof ALL | 'unread'
}

const DEFAULT_FAX_FILTERS: FaxFilterValues = {
  directionFilter: DirectionFilter.ALL,
  extensionFilter: ALL,
  statusFilter: 'unread',
}

interface StoredFilters extends FaxFilterValues {
  pbxId?: number
}

const parseExtensionFilter: StoredValueParser<FaxFilterValues['extensionFilter']> = stored =>
  stored === ALL ? ALL : parseStoredNumber(stored)

const storedFiltersAtom = createStoredAtom<StoredFilters>(
  StorageKey.FaxLs,
  DEFAULT_FAX_FILTERS,
  createStoredObjectParser<StoredFilters>(
    {
      directionFilter: createStoredEnumParser(
        DirectionFilter.ALL,
        DirectionFilter.INBOUND,
        DirectionFilter.OUTBOUND,
      ),
      extensionFilter: parseExtensionFilter,
      statusFilter: createStoredEnumParser(ALL, 'unread'),
    },
    { pbxId: parseStoredNumber },
  ),
  { isShared: false },
)

export function useFaxFilters(): [
  filters: FaxFilterValues,
  change: (next: Partial<FaxFilterValues>) => void,
] {
  const pbxId = useUserSession(session => session.pbxId)
  const [stored, setStored] = useAtom(storedFiltersAtom)
  const { directionFilter, statusFilter } = stored
  const extensionFilter = stored.pbxId === pbxId ? stored.extensionFilter : ALL
  const filters = { directionFilter, extensionFilter, statusFilter }
  const change = (next: Partial<FaxFilterValues>) =>
    setStored({ ...filters, ...next, ...(pbxId !== undefined && { pbxId }) })
  return [filters, change]
}
