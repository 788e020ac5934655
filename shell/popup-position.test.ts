import { expect, it } from 'vitest'
import { calculatePopupPosition } from './popup-position'

const workArea = { x: 1920, y: 25, width: 1601, height: 900 }

it.each([
  ['topLeft', 1940, 45],
  ['topRight', 3084, 45],
  ['bottomLeft', 1940, 166],
  ['bottomRight', 3084, 166],
  ['center', 2512, 105],
  ['topCenter', 2512, 45],
  ['rightCenter', 3084, 105],
] as const)('anchors a window at %s', (anchor, x, y) => {
  expect(calculatePopupPosition(workArea, { width: 417, height: 739 }, anchor, 20)).toEqual({ x, y })
})
