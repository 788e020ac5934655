// Calculates the position of a window on a display.
import type { Rectangle } from 'electron'
import type { WindowAnchor, WindowSize } from '../bridge/popup-window'

const ROOM_BEFORE = { start: 0, middle: 0.5, end: 1 }
type Side = keyof typeof ROOM_BEFORE

const SIDES: Record<WindowAnchor, [horizontal: Side, vertical: Side]> = {
  topLeft: ['start', 'start'],
  topCenter: ['middle', 'start'],
  topRight: ['end', 'start'],
  leftCenter: ['start', 'middle'],
  center: ['middle', 'middle'],
  rightCenter: ['end', 'middle'],
  bottomLeft: ['start', 'end'],
  bottomCenter: ['middle', 'end'],
  bottomRight: ['end', 'end'],
}

/**
 * Returns the top left corner in whole pixels. `padding` is the distance from the edges to which the window is
 * anchored.
 */
export function findPlace(workArea: Rectangle, size: WindowSize, anchor: WindowAnchor, padding: number) {
  const [horizontal, vertical] = SIDES[anchor]
  const place = (start: number, length: number, own: number, side: Side) => {
    const inset = { start: padding, middle: 0, end: -padding }[side]
    return Math.floor(start + (length - own) * ROOM_BEFORE[side] + inset)
  }
  return {
    x: place(workArea.x, workArea.width, size.width, horizontal),
    y: place(workArea.y, workArea.height, size.height, vertical),
  }
}
