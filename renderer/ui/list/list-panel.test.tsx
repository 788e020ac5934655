/*
 * Tests the shared state of the list panel through the toggle button and the page, which meet only
 * in the Jotai store. Element widths and `ResizeObserver` are replaced, so a test sets the page
 * width itself and then runs the registered callbacks. Each test starts with a new store and a
 * page narrow enough for the list to slide.
 */
import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createStore, Provider } from 'jotai'
import type { ReactNode } from 'react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import {
  isListCoveringDetailsAtom,
  LIST_PANEL_ELEMENT_ID,
  listPanelStateAtom,
  useListPanelToggle,
} from './list-panel'
import { ListPanelToggleButton } from './list-panel-toggle-button'
import { ResponsivePage } from './responsive-page'

let store = createStore()

/**
 * Reported as the width of every element. The list slides while the page is narrower than twice
 * this, 704.
 */
const LIST_WIDTH = 352
let pageWidth = 0
/**
 * Holds the callbacks of connected observers, for `resize` to call and for the teardown to count.
 */
const callbacks = new Set<() => void>()

beforeEach(() => {
  store = createStore()
  pageWidth = 400
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(LIST_WIDTH)
  vi.spyOn(Element.prototype, 'clientWidth', 'get').mockImplementation(() => pageWidth)
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(private readonly callback: () => void) {}
      /**
       * Doesn't call back at once, so the first measurement is the one the hook makes itself.
       */
      observe = () => callbacks.add(this.callback)
      disconnect = () => callbacks.delete(this.callback)
    },
  )
})

afterEach(() => {
  // Unmounting must come first: it disconnects the observers, and the next line checks that none
  // is left.
  cleanup()
  expect(callbacks.size).toBe(0)
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

function resize(width: number) {
  pageWidth = width
  act(() => {
    for (const callback of callbacks) callback()
  })
}

function PageWithList({ isLocked = false, isAlwaysOpen = false }) {
  useListPanelToggle(isLocked)
  return <ResponsivePage listPanel="Rows" detailPanel="Details" listPanelAlwaysOpen={isAlwaysOpen} />
}

/**
 * The button keeps its place when a rerender swaps the page, so tests can go on using the same
 * element.
 */
const createPage = (page: ReactNode, button = <ListPanelToggleButton />) => (
  <Provider store={store}>
    {button}
    {page}
  </Provider>
)

it('toggles a sliding list with one click on the button or on the bar around it', async () => {
  const { rerender } = render(createPage(null))
  expect(screen.queryByRole('button')).toBeNull()
  rerender(createPage(<PageWithList />))

  const button = screen.getByRole('button', { name: 'Show list', expanded: false })
  expect(button.getAttribute('aria-controls')).toBe(LIST_PANEL_ELEMENT_ID)
  await userEvent.click(button)
  expect(screen.getByRole('button', { name: 'Hide list', expanded: true })).toBe(button)
  // The bar holds the click handler and a click on the button bubbles up to it. A second handler
  // on the button would toggle twice and leave the list as it was.
  await userEvent.click(button.parentElement ?? button)
  expect(store.get(listPanelStateAtom).isOpen).toBe(false)

  // At 703 the list still slides. At 704 exactly half of the page is left for the details, so the
  // button goes.
  resize(2 * LIST_WIDTH - 1)
  expect(screen.getByRole('button')).toBe(button)
  resize(2 * LIST_WIDTH)
  expect(screen.queryByRole('button')).toBeNull()
  resize(400)
  rerender(createPage(<PageWithList isAlwaysOpen />))
  expect(screen.queryByRole('button')).toBeNull()
})

it('closes the list for a click on the selected row, but not on another control', async () => {
  const list = (
    <>
      <button type="button">Filter</button>
      <button type="button" aria-current>
        Row
      </button>
    </>
  )
  render(createPage(<ResponsivePage listPanel={list} detailPanel="Details" />))
  await userEvent.click(screen.getByRole('button', { name: 'Show list' }))
  await userEvent.click(screen.getByRole('button', { name: 'Filter' }))
  expect(store.get(listPanelStateAtom).isOpen).toBe(true)
  const isCoveringDetails = () => store.get(isListCoveringDetailsAtom)
  expect(isCoveringDetails()).toBe(true)
  // The list stays open in the state, but on a wide page it lies beside the details and covers
  // nothing.
  resize(2 * LIST_WIDTH)
  expect(isCoveringDetails()).toBe(false)
  resize(400)
  await userEvent.click(screen.getByRole('button', { name: 'Row' }))
  expect(store.get(listPanelStateAtom).isOpen).toBe(false)
  expect(isCoveringDetails()).toBe(false)
})

it('only opens or only closes the list, depending on clickBehavior', async () => {
  const { rerender } = render(
    createPage(<PageWithList />, <ListPanelToggleButton clickBehavior="always-open" />),
  )
  // A toggle would undo itself on the second click, whereas a fixed behavior sets the same value
  // twice.
  await userEvent.dblClick(screen.getByRole('button', { name: 'Show list' }))
  expect(store.get(listPanelStateAtom).isOpen).toBe(true)
  rerender(createPage(<PageWithList />, <ListPanelToggleButton clickBehavior="always-close" />))
  await userEvent.dblClick(screen.getByRole('button', { name: 'Hide list' }))
  expect(store.get(listPanelStateAtom).isOpen).toBe(false)
})

it('does not toggle the list while the page disables it', async () => {
  const { rerender } = render(createPage(<PageWithList isLocked />))
  const button = screen.getByRole('button', { name: 'Show list' })
  expect(button.getAttribute('aria-disabled')).toBe('true')
  await userEvent.click(button)
  const { result } = renderHook(() => useListPanelToggle(true), {
    wrapper: ({ children }) => <Provider store={store}>{children}</Provider>,
  })
  // Even an explicit request to open is ignored while the hook is disabled.
  act(() => result.current.togglePanelVisibility(true))
  expect(store.get(listPanelStateAtom).isOpen).toBe(false)

  // The new key remounts the page, and unmounting the locked one clears the disabled flag in the
  // store.
  rerender(createPage(<PageWithList key="next" />))
  await userEvent.click(button)
  expect(store.get(listPanelStateAtom).isOpen).toBe(true)
})

it('closes a sliding list for a press outside it, except on the toggle bar', async () => {
  const onToggle = vi.fn()
  const { rerender } = render(
    createPage(<ResponsivePage listPanel="Rows" detailPanel="Details" {...{ onToggle }} />),
  )
  const list = screen.getByText('Rows')
  // The box spans 10 to 100 on both axes, so the press at 50, 50 is inside it. The press on the
  // details has the default position 0, 0, which is outside.
  list.getBoundingClientRect = () => new DOMRect(10, 10, 90, 90)
  const isOpen = () => store.get(listPanelStateAtom).isOpen
  const button = screen.getByRole('button', { name: 'Show list' })
  await userEvent.click(button)
  expect(isOpen()).toBe(true)
  // This click begins with a press outside the list. If that press closed it, the click would open
  // it again. `onToggle` staying uncalled shows that only the button acted.
  await userEvent.click(button)
  expect([isOpen(), onToggle.mock.calls.length]).toEqual([false, 0])

  await userEvent.click(button)
  fireEvent.mouseDown(list, { clientX: 50, clientY: 50 })
  expect(isOpen()).toBe(true)
  fireEvent.mouseDown(screen.getByText('Details'))
  expect(isOpen()).toBe(false)
  expect(onToggle).toHaveBeenCalledExactlyOnceWith(false)
  rerender(createPage(null))
  expect(store.get(listPanelStateAtom).hasListPanel).toBe(false)
})
