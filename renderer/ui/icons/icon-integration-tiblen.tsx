/*
 * Fills one shared logo path with a fixed orange, in the view box the path needs.
 */
import { TIBLEN_LOGO_PATH } from './logo-paths'
import { SvgImage, type SvgImageProps } from './svg-image'

export default function IconIntegrationTiblen(properties: SvgImageProps) {
  return (
    <SvgImage viewBox="0 0 18 26" width={18} height={26} {...properties}>
      <path fill="#e2571e" d={TIBLEN_LOGO_PATH} />
    </SvgImage>
  )
}
