type Size = { width: number; height: number }

/** The maximum size of the image as a fraction of the window, without the padding of the dialog. */
const MAX_FRACTION = { width: 0.617, height: 0.768 }

/**
 * Returns the size of the frame around an image, and the width of the image in it. `ratio` is the image's width
 * divided by its height. The frame stays the same when the image is turned on its side.
 */
export function getImagePreviewModalSizes(
  window: Size,
  ratio: number,
  isOnItsSide: boolean,
): { frame: Size; imageWidth: number } {
  const isLandscape = ratio > 1
  const height = Math.min(
    isLandscape ? (window.width * MAX_FRACTION.width) / ratio : Number.POSITIVE_INFINITY,
    window.height * MAX_FRACTION.height,
  )
  const imageWidth = height * ratio
  const frame = { width: Math.max(height, imageWidth), height }
  return { frame, imageWidth: isOnItsSide && isLandscape ? height : imageWidth }
}
