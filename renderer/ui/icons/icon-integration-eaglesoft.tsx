/*
 * Draws three stacked blue bars with curved right ends, the middle one shorter; the color does not
 * follow the text.
 */
import { SvgImage, type SvgImageProps } from './svg-image'

export default function IconIntegrationEaglesoft(properties: SvgImageProps) {
  return (
    <SvgImage viewBox="0 0 24 24" width={24} height={24} {...properties}>
      <path
        fill="#2f7fd0"
        d="M2 3H22C21.4 6.2 19.2 8 16 8H2ZM2 10H18C17.4 12.7 15.4 14 12.6 14H2ZM2 16H22C21.4 19.2 19.2 21 16 21H2Z"
      />
    </SvgImage>
  )
}
