// Stores which parts of the navigation are expanded.
import { atom, useAtom } from 'jotai'
import { useIsWindowNarrowerThan } from '@/core/page/window-size'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import { createStoredObjectParser, parseStoredBoolean } from '@/core/storage/stored-value-parsers'

const siteNavAtom = createStoredAtom<{ isUserCollapsed?: boolean }>(
  StorageKey.SiteNav,
  {},
  createStoredObjectParser({}, { isUserCollapsed: parseStoredBoolean }),
)
/** Below this window width in pixels, the names of the sections would leave too little room for the page. */
const MIN_WIDTH_FOR_NAMES = 640
const isExpandedInNarrowWindowAtom = atom(false)

export const reportingNavExpandedAtom = createStoredAtom(
  `${StorageKey.SiteNav}:reporting-expanded`,
  false,
  parseStoredBoolean,
)
export const hotelsNavExpandedAtom = createStoredAtom(
  `${StorageKey.SiteNav}:hotels-expanded`,
  false,
  parseStoredBoolean,
)

/**
 * Returns whether the navigation shows icons only, and a function that changes it. A narrow window starts with icons and
 * doesn't change the setting for wide windows.
 */
export function useNavCollapsedState(): [
  isCollapsed: boolean,
  setIsCollapsed: (isCollapsed: boolean) => void,
] {
  const isNarrow = useIsWindowNarrowerThan(MIN_WIDTH_FOR_NAMES)
  const [isExpandedInNarrowWindow, setIsExpandedInNarrowWindow] = useAtom(isExpandedInNarrowWindowAtom)
  const [{ isUserCollapsed = false }, setSiteNav] = useAtom(siteNavAtom)
  if (isNarrow) return [!isExpandedInNarrowWindow, isCollapsed => setIsExpandedInNarrowWindow(!isCollapsed)]
  return [
    isUserCollapsed,
    isCollapsed =>
      setSiteNav(({ isUserCollapsed: _, ...state }) =>
        isCollapsed ? { ...state, isUserCollapsed: true } : state,
      ),
  ]
}
