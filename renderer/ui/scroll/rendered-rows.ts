// The logic shared by lists and menus that only render the rows in view.
import {
  defaultRangeExtractor,
  observeElementRect,
  type Range,
  type Virtualizer,
} from '@tanstack/react-virtual'

/** The assumed height of a list in pixels, until the browser has measured it. */
const INITIAL_HEIGHT = 400

/** Returns the indexes of the rows in view and of the given rows, in ascending order. */
export function getRenderedRowIndexes(indexes: readonly (number | undefined)[], range: Range): number[] {
  const visibleIndexes = defaultRangeExtractor(range)
  const others = indexes.filter(index => index !== undefined && index >= 0 && !visibleIndexes.includes(index))
  if (others.length === 0) return visibleIndexes
  return [...new Set([...visibleIndexes, ...others])]
    .filter(index => index !== undefined)
    .sort((one, other) => one - other)
}

/** Reports the size of the scrolling element to the virtualizer, with an assumed height until it has one. */
export function observeScrollerSize<Scroller extends Element, Row extends Element>(
  virtualizer: Virtualizer<Scroller, Row>,
  callback: (rect: { width: number; height: number }) => void,
) {
  return observeElementRect(virtualizer, rect => callback({ ...rect, height: rect.height || INITIAL_HEIGHT }))
}
