// The list beside the details of a page, as the page, its rows and the navigation see it: on a narrow page it
// slides over the details, and each of them can open and close it.
import { atom, useAtom, useAtomValue, useSetAtom } from 'jotai'
import { type RefObject, useCallback, useLayoutEffect } from 'react'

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

const isListSlidingAtom = atom(false)

/** Whether the list slides over the details, for want of room beside them. */
export function useIsListSliding(): boolean {
  return useAtomValue(isListSlidingAtom)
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

/** Opens a sliding list while nothing is chosen in it, and closes it once a record is. */
export function useListPanelFollows(chosenId: number | string | undefined): void {
  const { togglePanelVisibility } = useListPanelToggle()
  useLayoutEffect(() => togglePanelVisibility(chosenId === undefined), [chosenId, togglePanelVisibility])
}

/**
 * While this list stands on its page, there is one to open and close. It slides where it would take more than half
 * of the page: the window alone doesn't tell, the navigation takes its share of it.
 */
export function useListPanel(list: RefObject<HTMLElement | null>, isAlwaysOpen: boolean): void {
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
