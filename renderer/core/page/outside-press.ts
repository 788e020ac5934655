// Detects mouse presses outside of an element, for example to close it. Listens in the capture phase, so controls can't
// stop the event.
import { type RefObject, useEffect, useEffectEvent } from 'react'

type ElementRefs = readonly RefObject<Element | null>[]
type PressHandler = (press: MouseEvent) => void

/**
 * Calls `onOutside` after a press outside of the smallest box around all mounted `elements`. Only the position counts,
 * so a popup that extends beyond the box counts as outside, unless `isIgnored` returns true.
 */
export function useOutsidePointerDown(
  elements: ElementRefs,
  onOutside: PressHandler,
  isIgnored?: (press: MouseEvent) => boolean,
): void {
  usePress(press => {
    const boxes = elements.flatMap(({ current }) => current?.getBoundingClientRect() ?? [])
    if (boxes.length === 0 || isIgnored?.(press)) return
    const isInside =
      press.clientX >= Math.min(...boxes.map(box => box.left)) &&
      press.clientX <= Math.max(...boxes.map(box => box.right)) &&
      press.clientY >= Math.min(...boxes.map(box => box.top)) &&
      press.clientY <= Math.max(...boxes.map(box => box.bottom))
    if (!isInside) onOutside(press)
  })
}

const OPEN_POPOVER = '[data-scope="popover"][data-part="content"][data-state="open"]'

/** Calls `onOutside` after a press outside of all elements and open popovers. Requires all elements to be mounted. */
export function useClickOutside(elements: ElementRefs, onOutside: PressHandler): void {
  usePress((press, target) => {
    if (elements.length === 0 || target.closest(OPEN_POPOVER)) return
    if (elements.every(({ current }) => current && !current.contains(target))) onOutside(press)
  })
}

function usePress(onPress: (press: MouseEvent, target: Element) => void): void {
  const handlePress = useEffectEvent((press: MouseEvent) => {
    if (press.target instanceof Element) onPress(press, press.target)
  })
  useEffect(() => {
    const handleMouseDown = (press: MouseEvent) => handlePress(press)
    window.addEventListener('mousedown', handleMouseDown, true)
    return () => window.removeEventListener('mousedown', handleMouseDown, true)
  }, [])
}
