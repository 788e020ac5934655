// Moves the focus between a list and the details of a record when the user opens a record and returns to the list.
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { hasFocusReturnTarget } from '@/core/keyboard/focus-return'
import { isInDialogOrMenu } from '@/core/keyboard/key-target'
import { LIST_PANEL_ELEMENT_ID } from './list-panel'
import { findFirstControlInRow, findSelectedRowControl } from './neighbor-focus'

const DETAILS = '[data-open-record]'
const SELECTED_ROW = '[data-scrolling-list] [aria-current=true]'

/**
 * Moves the focus to the details of each record that the user opens, so that a screen reader reads their title and
 * the next press of Tab reaches their buttons. The element around the details needs the returned attributes.
 */
export function useFocusDetailsOnOpen(recordId: number | undefined) {
  const details = useRef<HTMLDivElement>(null)
  const rowIndex = useRef(-1)
  useEffect(() => {
    if (recordId === undefined) return
    const row = findSelectedRowControl()?.closest<HTMLElement>('[data-index]')
    if (row) rowIndex.current = Number(row.dataset.index)
    if (!hasFocusReturnTarget() && !isInDialogOrMenu(document.activeElement)) focusRecord(details.current)
    // Opening the selected row again doesn't change the address, so this effect doesn't run again.
    const handleClick = ({ target }: MouseEvent) => {
      if (target instanceof Element && target.closest(SELECTED_ROW)) focusRecord(details.current)
    }
    // Rows may stop the event from bubbling.
    document.addEventListener('click', handleClick, true)
    return () => {
      document.removeEventListener('click', handleClick, true)
      // The browser's Back button removes the focused element with the details. In a narrow window the list is still
      // hidden while this effect runs.
      queueMicrotask(() => {
        if (document.activeElement === document.body) focusRow(rowIndex.current)
      })
    }
  }, [recordId])
  return {
    attributes: recordId === undefined ? {} : { ref: details, tabIndex: -1, 'data-open-record': true },
    returnToRow: () => focusRow(rowIndex.current),
  }
}

/** Lets a heading take over the focus of its record once it has loaded. */
export function useRecordHeadingFocus(): RefObject<HTMLHeadingElement | null> {
  const heading = useRef<HTMLHeadingElement>(null)
  useLayoutEffect(() => {
    const element = heading.current
    const details = element?.closest<HTMLElement>(DETAILS)
    if (details && document.activeElement === details) element?.focus({ preventScroll: true })
    return () => {
      if (document.activeElement === element) details?.focus({ preventScroll: true })
    }
  }, [])
  return heading
}

/** Returns the heading of the open record inside `root`, or the element around its details while they load. */
export function findOpenRecordHeading(root: ParentNode | null): HTMLElement | null {
  return (
    root?.querySelector<HTMLElement>(`${DETAILS} h2[tabindex]`) ??
    root?.querySelector<HTMLElement>(DETAILS) ??
    null
  )
}

/** Returns whether the target is in the details beside the list, not in the selected row. */
export function isInOpenRecordDetails(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest(DETAILS) !== null
}

/**
 * Moves the focus to the selected row. An unread record may have left the list since the user opened it at `index`:
 * then the focus moves to the row in its place, or to the first control of an empty list.
 */
function focusRow(index: number): void {
  const target =
    findSelectedRowControl() ??
    findFirstControlInRow(document, index) ??
    findFirstControlInRow(document, index - 1) ??
    document.getElementById(LIST_PANEL_ELEMENT_ID)?.querySelector<HTMLElement>('input, button, a[href]')
  target?.focus()
}

function focusRecord(details: HTMLElement | null): void {
  findOpenRecordHeading(details?.parentNode ?? null)?.focus({ preventScroll: true })
}
