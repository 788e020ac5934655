// The state of the list panel beside the details of a page. On a narrow page, the panel slides over the details; the
// page, the rows and the navigation can open and close it.
import { atom, useAtom, useAtomValue, useSetAtom } from 'jotai'
import { type RefObject, useCallback, useLayoutEffect } from 'react'

interface ListPanelState {
  isOpen: boolean
  /** The toggle button is disabled. */
  isDisabled: boolean
  /** The current page has a list panel. */
  hasListPanel: boolean
}

export const listPanelStateAtom = atom<ListPanelState>({
  isOpen: false,
  isDisabled: false,
  hasListPanel: false,
})

export const LIST_PANEL_ELEMENT_ID = 'responsive-page-list-panel'

/** Matches the bar that toggles the panel. A press on it doesn't count as a press outside the panel. */
export const LIST_PANEL_TOGGLE_SELECTOR = '[data-toggle-list-button]'

const isListSlidingAtom = atom(false)

/** Whether the open list hides the details of a narrow page. */
export const isListCoveringDetailsAtom = atom(get => get(isListSlidingAtom) && get(listPanelStateAtom).isOpen)

/** Returns whether the list slides over the details because there is too little space beside them. */
export function useIsListOverlay(): boolean {
  return useAtomValue(isListSlidingAtom)
}

/**
 * Returns the state of the list panel, and a function that opens, closes or toggles it. While `isDisabled` is set,
 * that function does nothing and the toggle button is disabled.
 */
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

/** Opens a sliding list while no record is selected, and closes it when one is. */
export function useToggleListPanelBySelection(selectedId: number | string | undefined): void {
  const { togglePanelVisibility } = useListPanelToggle()
  useLayoutEffect(() => togglePanelVisibility(selectedId === undefined), [selectedId, togglePanelVisibility])
}

/**
 * Registers the list panel of the current page, and updates whether it slides: it does if it would take more than half
 * of the page. The width of the window isn't enough to know, because the navigation takes a part of it.
 */
export function useRegisterListPanel(list: RefObject<HTMLElement | null>, isAlwaysOpen: boolean): void {
  const setState = useSetAtom(listPanelStateAtom)
  const setIsSliding = useSetAtom(isListSlidingAtom)
  useLayoutEffect(() => {
    setState(current => ({ ...current, hasListPanel: true }))
    return () => setState(current => ({ ...current, hasListPanel: false }))
  }, [setState])
  useLayoutEffect(() => {
    const page = list.current?.parentElement
    if (!page) return
    const measure = () => {
      setIsSliding(!isAlwaysOpen && page.clientWidth < 2 * (list.current?.offsetWidth ?? 0))
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(page)
    return () => observer.disconnect()
  }, [list, isAlwaysOpen, setIsSliding])
}
