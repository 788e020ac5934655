import type { ArtworkProps } from './artwork'
import { SpeedBadge } from './speed-badge'

export default function IconPbs125x(properties: ArtworkProps) {
  return <SpeedBadge label="1.25x" {...properties} />
}
