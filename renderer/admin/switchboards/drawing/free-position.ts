export interface Point {
  x: number
  y: number
}

/** A rectangle. Like the position of a node, `x` and `y` are its center. */
export interface CenteredRectangle extends Point {
  width: number
  height: number
}

const STEP = 20
const GAP = 20
/** A search in steps over this many rings covers about 10,000 × 10,000 units. */
const MAX_RINGS = 250

/** Returns the position nearest to `box` where it covers none of `others`, inside of `area` if there is room. */
export function findFreeNodePosition(
  box: CenteredRectangle,
  others: readonly CenteredRectangle[],
  area?: CenteredRectangle,
): Point {
  const isFree = (point: Point) => !others.some(other => isOverlapping({ ...box, ...point }, other))
  const isVisible = (point: Point) =>
    !area ||
    (Math.abs(point.x - area.x) <= (area.width - box.width) / 2 &&
      Math.abs(point.y - area.y) <= (area.height - box.height) / 2)
  const { x, y } = box
  if (isFree(box)) return { x, y }
  let hidden: Point | undefined
  for (let ring = 1; ring <= MAX_RINGS; ring++) {
    const points = listRing(box, ring).filter(isFree)
    const visible = points.find(isVisible)
    if (visible) return visible
    hidden ??= points[0]
    const isPastArea = !area || ring * STEP > area.width + area.height
    if (hidden && isPastArea) return hidden
  }
  return hidden ?? { x, y }
}

function isOverlapping(first: CenteredRectangle, second: CenteredRectangle): boolean {
  return (
    Math.abs(first.x - second.x) < (first.width + second.width) / 2 + GAP &&
    Math.abs(first.y - second.y) < (first.height + second.height) / 2 + GAP
  )
}

/** Returns the points of a square around the center, the nearest ones first. */
function listRing({ x, y }: Point, ring: number): Point[] {
  const offsets = Array.from({ length: ring + 1 }, (_, offset) => offset)
  return offsets.flatMap(offset => {
    const [near, far] = [offset * STEP, ring * STEP]
    return [
      { x: x + near, y: y + far },
      { x: x - near, y: y + far },
      { x: x + near, y: y - far },
      { x: x - near, y: y - far },
      { x: x - far, y: y + near },
      { x: x - far, y: y - near },
      { x: x + far, y: y + near },
      { x: x + far, y: y - near },
    ]
  })
}
