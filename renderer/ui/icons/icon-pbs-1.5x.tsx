import type { ArtworkProps } from './artwork'
import { SpeedBadge } from './speed-badge'

export default function IconPbs15x(properties: ArtworkProps) {
  return <SpeedBadge label="1.5x" {...properties} />
}
