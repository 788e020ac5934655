type Size = { width: number; height: number }

/** Of the window, before the dialog's own frame and edges. */
const MOST = { width: 0.617, height: 0.768 }

/**
 * The frame that a picture stands in, and how wide it is drawn there; `ratio` is its width by its height. Lying on
 * its side it keeps to the same frame.
 */
export function fitPicture(
  window: Size,
  ratio: number,
  isOnItsSide: boolean,
): { frame: Size; imageWidth: number } {
  const isLandscape = ratio > 1
  const height = Math.min(
    isLandscape ? (window.width * MOST.width) / ratio : Number.POSITIVE_INFINITY,
    window.height * MOST.height,
  )
  const imageWidth = height * ratio
  const frame = { width: Math.max(height, imageWidth), height }
  return { frame, imageWidth: isOnItsSide && isLandscape ? height : imageWidth }
}
