import { type ArtworkProps, SvgImage } from './artwork'
import { TIBLEN_MARK } from './marks'

export default function IconIntegrationTiblen(properties: ArtworkProps) {
  return (
    <SvgImage viewBox="0 0 18 26" width={18} height={26} {...properties}>
      <path fill="#e2571e" d={TIBLEN_MARK} />
    </SvgImage>
  )
}
