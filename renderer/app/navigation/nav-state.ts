// Stores which parts of the navigation are expanded.
import { atom, useAtom } from 'jotai'
import { useIsWindowNarrowerThan } from '@/core/page/window-size'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asBoolean, asObject } from '@/core/storage/stored-shapes'

const siteNavAtom = storedAtom<{ isUserCollapsed?: boolean }>(
  StorageKey.SiteNav,
  {},
  asObject({}, { isUserCollapsed: asBoolean }),
)
/** Below this window width in pixels, the names of the sections would leave too little room for the page. */
const MIN_WIDTH_FOR_NAMES = 640
const isExpandedInNarrowWindowAtom = atom(false)

export const reportingNavExpandedAtom = storedAtom(
  `${StorageKey.SiteNav}:reporting-expanded`,
  false,
  asBoolean,
)
export const hotelsNavExpandedAtom = storedAtom(`${StorageKey.SiteNav}:hotels-expanded`, false, asBoolean)

/**
 * Returns whether the navigation shows icons only, and a function that changes it. A narrow window starts with icons and
 * leaves the stored choice for wide windows alone.
 */
export function useIsNavCollapsed(): [isCollapsed: boolean, setIsCollapsed: (isCollapsed: boolean) => void] {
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
