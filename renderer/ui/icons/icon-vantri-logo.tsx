/*
 * Draws the symbol above its name in one color. Scaled by 17, the symbol's 27 units become 459, so
 * a shift of 110 centers it at 339.5, close to the lettering's 339.8.
 */
import { SvgLettering } from './lettering'
import { VANTRI_LOGO_PATHS } from './logo-paths'
import { SvgImage, type SvgImageProps } from './svg-image'

export default function IconVantriLogo(properties: SvgImageProps) {
  return (
    <SvgImage viewBox="0 0 679.67 462.77" fill="currentColor" {...properties}>
      <path
        transform="translate(110 -12) scale(17)"
        d={`${VANTRI_LOGO_PATHS.left}${VANTRI_LOGO_PATHS.right}`}
      />
      <SvgLettering text="VANTRI" x={339.8} y={346} height={104} weight={1.9} />
    </SvgImage>
  )
}
