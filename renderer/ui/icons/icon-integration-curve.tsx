/*
 * Draws a bell curve over a short base line, in a teal that does not follow the text color.
 */
import { SvgImage, type SvgImageProps } from './svg-image'

export default function IconIntegrationCurve(properties: SvgImageProps) {
  return (
    <SvgImage viewBox="0 0 28 22" width={28} height={22} {...properties}>
      <path
        stroke="#128f9f"
        strokeWidth={3}
        strokeLinecap="round"
        d="M2 18.5C9 18.5 9 3.5 14 3.5S19 18.5 26 18.5M8 18.5H20"
      />
    </SvgImage>
  )
}
