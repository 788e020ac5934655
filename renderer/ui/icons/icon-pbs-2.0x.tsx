/*
 * Shows 2.0x in the shared badge, 32 units square by default.
 */
import { PlaybackSpeedBadge } from './speed-badge'
import type { SvgImageProps } from './svg-image'

export default function IconPlaybackSpeed200(properties: SvgImageProps) {
  return <PlaybackSpeedBadge label="2.0x" {...properties} />
}
