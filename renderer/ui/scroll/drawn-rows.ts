// What the lists share that draw only the rows in view.
import {
  defaultRangeExtractor,
  observeElementRect,
  type Range,
  type Virtualizer,
} from '@tanstack/react-virtual'

/** Until the page is laid out, a list counts as this high. */
const FIRST_HEIGHT = 400

/** The rows in view, in their order, and one more that stays wherever it is. */
export function drawAlso(index: number | undefined, range: Range): number[] {
  const drawn = defaultRangeExtractor(range)
  if (index === undefined || index < 0 || drawn.includes(index)) return drawn
  return [...drawn, index].sort((one, other) => one - other)
}

export function observeViewport<Scroller extends Element, Row extends Element>(
  virtualizer: Virtualizer<Scroller, Row>,
  report: (rect: { width: number; height: number }) => void,
) {
  return observeElementRect(virtualizer, rect => report({ ...rect, height: rect.height || FIRST_HEIGHT }))
}
