/*
 * Checks the list panel through its button, its hooks and the page layout, which all share one
 * state in a Jotai store. A page announces that it has a list, the button then appears on a narrow
 * window, and clicks or presses change `isOpen`. The tests read the store directly where the
 * screen does not show the outcome.
 */
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createStore, Provider } from 'jotai'
import type { ReactNode } from 'react'
import { beforeEach, expect, it, vi } from 'vitest'
import { LIST_PANEL_ELEMENT_ID, listPanelStateAtom, useHasListPanel, useListPanelToggle } from './list-panel'
import { ListPanelToggleButton } from './list-panel-toggle-button'
import { ResponsivePage } from './responsive-page'

let store = createStore()

// A new store keeps an open or locked list from leaking into the next test, and the width has to
// be set back because a test may have widened the window.
beforeEach(() => {
  store = createStore()
  resize(400)
})

/**
 * The test window has no real size, so the width is set by hand and announced with the event.
 * `act` lets React finish the updates before the test goes on.
 */
function resize(width: number) {
  window.innerWidth = width
  act(() => void window.dispatchEvent(new Event('resize')))
}

/**
 * The least that a page with a list does: announce the list and say whether it is locked.
 */
function PageWithList({ isLocked = false }) {
  useHasListPanel()
  useListPanelToggle(isLocked)
  return null
}

/**
 * Reads `store` at each call, so it uses the one made for the current test.
 */
const draw = (page: ReactNode, button = <ListPanelToggleButton />) => (
  <Provider store={store}>
    {button}
    {page}
  </Provider>
)

it('turns the list over with one click, by the button or the bar around it, where it slides', async () => {
  const { rerender } = render(draw(null))
  expect(screen.queryByRole('button')).toBeNull()
  rerender(draw(<PageWithList />))

  const button = screen.getByRole('button', { name: 'Show list', expanded: false })
  expect(button.getAttribute('aria-controls')).toBe(LIST_PANEL_ELEMENT_ID)
  await userEvent.click(button)
  expect(screen.getByRole('button', { name: 'Hide list', expanded: true })).toBe(button)
  // Clicks the bar itself, not the button, and must turn the list over just the same.
  await userEvent.click(button.parentElement ?? button)
  expect(store.get(listPanelStateAtom).isOpen).toBe(false)

  // At 400 the list slides and has a button; at 480 it no longer does.
  resize(480)
  expect(screen.queryByRole('button')).toBeNull()
})

it('only opens, or only closes, where it is told so', async () => {
  const { rerender } = render(draw(<PageWithList />, <ListPanelToggleButton clickBehavior="always-open" />))
  // A double click is two clicks, so a button that turned the list over would end up where it
  // began.
  await userEvent.dblClick(screen.getByRole('button', { name: 'Show list' }))
  expect(store.get(listPanelStateAtom).isOpen).toBe(true)
  rerender(draw(<PageWithList />, <ListPanelToggleButton clickBehavior="always-close" />))
  await userEvent.dblClick(screen.getByRole('button', { name: 'Hide list' }))
  expect(store.get(listPanelStateAtom).isOpen).toBe(false)
})

it('stays as it is while the page has it locked, and no longer', async () => {
  const { rerender } = render(draw(<PageWithList isLocked />))
  const button = screen.getByRole('button', { name: 'Show list' })
  expect(button.getAttribute('aria-disabled')).toBe('true')
  await userEvent.click(button)
  // A second user of the hook, outside the page, shows that the lock also stops a call from code
  // and not just the click.
  const { result } = renderHook(() => useListPanelToggle(true), {
    wrapper: ({ children }) => <Provider store={store}>{children}</Provider>,
  })
  act(() => result.current.togglePanelVisibility(true))
  expect(store.get(listPanelStateAtom).isOpen).toBe(false)

  // The new key makes React mount a fresh page instead of updating the locked one.
  rerender(draw(<PageWithList key="next" />))
  await userEvent.click(button)
  expect(store.get(listPanelStateAtom).isOpen).toBe(true)
})

it('closes a sliding list by a press beside it, and leaves a press on the bar to the bar', async () => {
  const onToggle = vi.fn()
  const { rerender } = render(
    draw(<ResponsivePage listPanel="Rows" detailPanel="Details" {...{ onToggle }} />),
  )
  const list = screen.getByText('Rows')
  // Elements have no layout here, so the list gets an area from 10 to 100 both ways. A press at
  // 50, 50 is inside; one without coordinates is at 0, 0 and so outside.
  list.getBoundingClientRect = () => new DOMRect(10, 10, 90, 90)
  const isOpen = () => store.get(listPanelStateAtom).isOpen
  const button = screen.getByRole('button', { name: 'Show list' })
  await userEvent.click(button)
  expect(isOpen()).toBe(true)
  await userEvent.click(button)
  // If the press on the button also counted as one beside the list, it would close the list and
  // the click would open it again.
  expect([isOpen(), onToggle.mock.calls.length]).toEqual([false, 0])

  await userEvent.click(button)
  fireEvent.mouseDown(list, { clientX: 50, clientY: 50 })
  expect(isOpen()).toBe(true)
  fireEvent.mouseDown(screen.getByText('Details'))
  expect(isOpen()).toBe(false)
  expect(onToggle).toHaveBeenCalledExactlyOnceWith(false)
  // Once the page is gone, the store must no longer say that there is a list.
  rerender(draw(null))
  expect(store.get(listPanelStateAtom).hasListPanel).toBe(false)
})
