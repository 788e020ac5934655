// The logic shared by lists and menus that only render the rows in view.
import {
  defaultRangeExtractor,
  observeElementRect,
  type Range,
  type Virtualizer,
} from '@tanstack/react-virtual'

/** The assumed height of a list in pixels, until the browser has measured it. */
const FIRST_HEIGHT = 400

/** Returns the indexes of the rows in view and of the given rows, in ascending order. */
export function extractRenderedRange(indexes: readonly (number | undefined)[], range: Range): number[] {
  const drawn = defaultRangeExtractor(range)
  const others = indexes.filter(index => index !== undefined && index >= 0 && !drawn.includes(index))
  if (others.length === 0) return drawn
  return [...new Set([...drawn, ...others])]
    .filter(index => index !== undefined)
    .sort((one, other) => one - other)
}

export function observeViewport<Scroller extends Element, Row extends Element>(
  virtualizer: Virtualizer<Scroller, Row>,
  report: (rect: { width: number; height: number }) => void,
) {
  return observeElementRect(virtualizer, rect => report({ ...rect, height: rect.height || FIRST_HEIGHT }))
}
