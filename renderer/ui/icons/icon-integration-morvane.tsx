import { MORVANE_LOGO_PATH } from './logo-paths'
import { SvgImage, type SvgImageProps } from './svg-image'

export default function IconIntegrationMorvane(properties: SvgImageProps) {
  return (
    <SvgImage viewBox="0 0 24 22" width={24} height={22} {...properties}>
      {/* The nested svg clips the path to its own area. */}
      <svg width={24} height={21.3763} aria-hidden>
        <path fill="#7d62d3" d={MORVANE_LOGO_PATH} />
      </svg>
    </SvgImage>
  )
}
