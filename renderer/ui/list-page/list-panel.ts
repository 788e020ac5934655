// The list beside the details of a page, as the page, its rows and the navigation see it: in a narrow window it
// slides over the details, and each of them can open and close it.
import { atom, useAtom, useSetAtom } from 'jotai'
import { useCallback, useLayoutEffect } from 'react'
import { useBreakpoint } from '@/core/page/window-size'

interface ListPanelState {
  isOpen: boolean
  /** The page lets nobody open or close it. */
  isDisabled: boolean
  /** A page with a list is shown. */
  hasListPanel: boolean
}

export const listPanelStateAtom = atom<ListPanelState>({
  isOpen: false,
  isDisabled: false,
  hasListPanel: false,
})

export const LIST_PANEL_ELEMENT_ID = 'responsive-page-list-panel'

/** A press there turns the list over by itself: it is not one outside. */
export const LIST_PANEL_TOGGLE_SELECTOR = '[data-toggle-list-button]'

const MOBILE_LAYOUT_BREAKPOINTS = ['xs']

/** Whether the list slides over the details, for want of room beside them. */
export function useIsListSliding(): boolean {
  return MOBILE_LAYOUT_BREAKPOINTS.includes(useBreakpoint())
}

/** For the page that is shown: it opens the list when nothing is chosen and closes it when a row is. */
export function useListPanelToggle(isDisabled = false) {
  const [state, setState] = useAtom(listPanelStateAtom)
  useLayoutEffect(() => {
    if (!isDisabled) return
    setState(current => ({ ...current, isDisabled: true }))
    return () => setState(current => ({ ...current, isDisabled: false }))
  }, [isDisabled, setState])
  const togglePanelVisibility = useCallback(
    (open?: boolean) => {
      if (!isDisabled) setState(current => ({ ...current, isOpen: open ?? !current.isOpen }))
    },
    [isDisabled, setState],
  )
  return { state, togglePanelVisibility }
}

/** While the component stands on the page, there is a list to open and close. */
export function useHasListPanel(): void {
  const setState = useSetAtom(listPanelStateAtom)
  useLayoutEffect(() => {
    setState(current => ({ ...current, hasListPanel: true }))
    return () => setState(current => ({ ...current, hasListPanel: false }))
  }, [setState])
}
