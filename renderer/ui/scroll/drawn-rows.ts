// What the lists share that draw only the rows in view.
import {
  defaultRangeExtractor,
  observeElementRect,
  type Range,
  type Virtualizer,
} from '@tanstack/react-virtual'

/** Until the page is laid out, a list counts as this high. */
const FIRST_HEIGHT = 400

/** The rows in view, in their order, and others that stay wherever they are. */
export function drawAlso(indexes: readonly (number | undefined)[], range: Range): number[] {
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
