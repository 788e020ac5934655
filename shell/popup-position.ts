// Calculates the position of a window on a display.
import type { Rectangle } from 'electron'
import type { PopupSize, WindowAnchor } from '../bridge/popup-window'

const SHARE_BEFORE = { start: 0, middle: 0.5, end: 1 }
type Side = keyof typeof SHARE_BEFORE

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
export function calculatePopupPosition(
  workArea: Rectangle,
  size: PopupSize,
  anchor: WindowAnchor,
  padding: number,
) {
  const [horizontal, vertical] = SIDES[anchor]
  const getStart = (start: number, length: number, ownLength: number, side: Side) => {
    const inset = { start: padding, middle: 0, end: -padding }[side]
    return Math.floor(start + (length - ownLength) * SHARE_BEFORE[side] + inset)
  }
  return {
    x: getStart(workArea.x, workArea.width, size.width, horizontal),
    y: getStart(workArea.y, workArea.height, size.height, vertical),
  }
}
