import type { ArtworkProps } from './artwork'
import { SpeedBadge } from './speed-badge'

export default function IconPbs20x(properties: ArtworkProps) {
  return <SpeedBadge label="2.0x" {...properties} />
}
