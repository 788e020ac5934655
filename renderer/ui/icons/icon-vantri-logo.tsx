import { type ArtworkProps, SvgImage } from './artwork'
import { Lettering } from './lettering'
import { VANTRI_MARK } from './marks'

export default function IconVantriLogo(properties: ArtworkProps) {
  return (
    <SvgImage viewBox="0 0 679.67 462.77" fill="currentColor" {...properties}>
      <path transform="translate(110 -12) scale(17)" d={`${VANTRI_MARK.left}${VANTRI_MARK.right}`} />
      <Lettering text="VANTRI" x={339.8} y={346} height={104} weight={1.9} />
    </SvgImage>
  )
}
