// Replaces Electron's `screen`. Tests or the launcher set the displays and the mouse pointer.
import { EventEmitter } from 'node:events'
import type { Display, Point, Rectangle, Screen } from 'electron'

type StandInDisplay = Pick<Display, 'id' | 'bounds' | 'workArea' | 'scaleFactor' | 'size' | 'workAreaSize'>

interface SupportedScreen {
  getAllDisplays: () => StandInDisplay[]
  getPrimaryDisplay: () => StandInDisplay
  getDisplayNearestPoint: (point: Point) => StandInDisplay
  getDisplayMatching: (rectangle: Rectangle) => StandInDisplay
}

/** The position of a display. `workArea` excludes a task bar. */
export interface DisplayGeometry {
  bounds: Rectangle
  workArea?: Rectangle
  scaleFactor?: number
}

class StandInScreen extends EventEmitter implements SupportedScreen, Pick<Screen, 'getCursorScreenPoint'> {
  /**
   * In effect until `setDisplays` is called. The pointer starts at the centre of this display.
   */
  #displays = [createDisplay({ bounds: { x: 0, y: 0, width: 1920, height: 1080 } }, 0)]
  #pointer: Point = { x: 960, y: 540 }

  getAllDisplays(): StandInDisplay[] {
    return this.#displays
  }
  /**
   * The primary display is the one that contains the origin of the coordinates, or else the
   * nearest to it, whatever its place in the list.
   */
  getPrimaryDisplay(): StandInDisplay {
    return this.getDisplayNearestPoint({ x: 0, y: 0 })
  }
  getCursorScreenPoint(): Point {
    return this.#pointer
  }
  getDisplayNearestPoint({ x, y }: Point): StandInDisplay {
    // The distance is 0 inside a display. The last pixel of one that starts at 0 and is 1920 wide
    // is 1919, so x = 2000 is 81 away, and x = 1920 already belongs to a neighbour on the right.
    const distance = ({ bounds }: StandInDisplay) =>
      Math.hypot(
        Math.max(bounds.x - x, 0, x - (bounds.x + bounds.width - 1)),
        Math.max(bounds.y - y, 0, y - (bounds.y + bounds.height - 1)),
      )
    // On equal distances the earlier display wins. The list must not be empty, because `reduce`
    // has no initial value and would throw.
    return this.#displays.reduce((nearest, display) =>
      distance(display) < distance(nearest) ? display : nearest,
    )
  }
  /**
   * The centre of the rectangle decides, so a window across two displays belongs to the one that
   * holds its middle.
   */
  getDisplayMatching({ x, y, width, height }: Rectangle): StandInDisplay {
    return this.getDisplayNearestPoint({ x: x + width / 2, y: y + height / 2 })
  }

  setDisplays(areas: DisplayGeometry[]): void {
    this.#displays = areas.map(createDisplay)
    this.emit('display-metrics-changed', {}, this.#displays[0], ['bounds', 'workArea'])
  }
  movePointer(point: Point): void {
    this.#pointer = point
  }
}

/**
 * Ids follow the position in the list and start at 1, so a new order of displays gives them new
 * ids.
 */
function createDisplay(
  { bounds, workArea = bounds, scaleFactor = 1 }: DisplayGeometry,
  index: number,
): StandInDisplay {
  const size = ({ width, height }: Rectangle) => ({ width, height })
  return { id: index + 1, bounds, workArea, scaleFactor, size: size(bounds), workAreaSize: size(workArea) }
}

export const screen = new StandInScreen()
