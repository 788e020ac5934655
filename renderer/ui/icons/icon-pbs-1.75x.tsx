/*
 * Shows 1.75x in the shared badge; characters without a glyph would vanish.
 */
import { PlaybackSpeedBadge } from './speed-badge'
import type { SvgImageProps } from './svg-image'

export default function IconPlaybackSpeed175(properties: SvgImageProps) {
  return <PlaybackSpeedBadge label="1.75x" {...properties} />
}
