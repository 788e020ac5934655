// Stores the sorting, the page size and the visibility of the filters of the phone number list.
import type { RecordListState } from '@/core/cache/record-list'
import {
  readLocalStorageValue,
  reportFailedWrite,
  writeLocalStorageValue,
} from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import {
  createStoredEnumParser,
  createStoredObjectParser,
  parseStoredString,
  type StoredValueParser,
} from '@/core/storage/stored-value-parsers'

const ALL = 'All'
/** The page sizes that are restored, besides "All". Others last only while the list is open. */
const RESTORED_PAGE_SIZES = [10, 25, 50, 100]
const DEFAULT_PAGE_SIZE = 50

interface Sorting {
  field: string
  direction: 'asc' | 'desc'
}

const parseSorting = createStoredObjectParser<Sorting>({
  field: parseStoredString,
  direction: createStoredEnumParser('asc', 'desc'),
})
const parseUnknown: StoredValueParser<unknown> = value => value

export function loadPhoneNumberListSettings(): { ordering: string; pageSize: number } {
  const defaultSorting: Sorting = { field: 'name', direction: 'asc' }
  const { field, direction } = readLocalStorageValue(
    StorageKey.PhoneNumbersSort,
    defaultSorting,
    parseSorting,
  )
  return { ordering: direction === 'desc' ? `-${field}` : field, pageSize: readPageSize() }
}

function readPageSize(): number {
  // "All" is stored as plain text, not as JSON.
  if (localStorage.getItem(StorageKey.PhoneNumbersPageSize) === ALL) return Number.POSITIVE_INFINITY
  const size = Number(readLocalStorageValue(StorageKey.PhoneNumbersPageSize, DEFAULT_PAGE_SIZE, parseUnknown))
  return RESTORED_PAGE_SIZES.includes(size) ? size : DEFAULT_PAGE_SIZE
}

/** Returns the list with setters that also store the sorting and the page size. */
export function wrapListStateToStoreSettings<Entry>(list: RecordListState<Entry>): RecordListState<Entry> {
  return {
    ...list,
    setOrdering: ordering => {
      const sorting = {
        field: ordering.replace(/^-/, ''),
        direction: ordering.startsWith('-') ? 'desc' : 'asc',
      }
      writeLocalStorageValue(StorageKey.PhoneNumbersSort, sorting)
      list.setOrdering(ordering)
    },
    setPageSize: size => {
      storeText(StorageKey.PhoneNumbersPageSize, Number.isFinite(size) ? String(size) : ALL)
      list.setPageSize(size)
    },
  }
}

const OPEN = 'open'

export function loadAreFiltersShown(): boolean {
  return localStorage.getItem(StorageKey.PhoneNumbersFilters) === OPEN
}

export function storeAreFiltersShown(isOpen: boolean): void {
  storeText(StorageKey.PhoneNumbersFilters, isOpen ? OPEN : undefined)
}

/** Stores or removes a text. */
function storeText(key: string, text: string | undefined): void {
  try {
    if (text === undefined) localStorage.removeItem(key)
    else localStorage.setItem(key, text)
  } catch (error) {
    reportFailedWrite(key, error)
  }
}
