import type { ArtworkProps } from './artwork'
import { SpeedBadge } from './speed-badge'

export default function IconPbs10x(properties: ArtworkProps) {
  return <SpeedBadge label="1.0x" {...properties} />
}
