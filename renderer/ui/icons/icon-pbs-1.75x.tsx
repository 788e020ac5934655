import type { ArtworkProps } from './artwork'
import { SpeedBadge } from './speed-badge'

export default function IconPbs175x(properties: ArtworkProps) {
  return <SpeedBadge label="1.75x" {...properties} />
}
