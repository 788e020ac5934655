// What closes when the mouse is pressed somewhere else. The press is seen before any control can stop it.
import { type RefObject, useEffect, useEffectEvent } from 'react'

type Surroundings = readonly RefObject<Element | null>[]
type PressHandler = (press: MouseEvent) => void

/**
 * A press beside the box around these elements; those that are not there are left out. It is told by its place
 * alone: whatever opens beyond the box counts as outside, unless it is ignored.
 */
export function useOutsidePointerDown(
  elements: Surroundings,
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

/** A press that lands in none of these elements nor in an open popover; none while one of them is missing. */
export function useClickOutside(elements: Surroundings, onOutside: PressHandler): void {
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
    const listen = (press: MouseEvent) => handlePress(press)
    window.addEventListener('mousedown', listen, true)
    return () => window.removeEventListener('mousedown', listen, true)
  }, [])
}
