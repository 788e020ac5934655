/*
 * Draws the American flag's stripes and blue field. Six white strokes, 300 wide, split the red
 * into thirteen stripes; the first covers 300 to 600.
 */
import { SvgImage, type SvgImageProps } from './svg-image'

export default function FlagUs(properties: SvgImageProps) {
  return (
    <SvgImage viewBox="0 0 7410 3900" width={1235} height={650} {...properties}>
      <path fill="#b31942" d="M0 0H7410V3900H0Z" />
      <path
        stroke="#fff"
        strokeWidth={300}
        d="M0 450H7410M0 1050H7410M0 1650H7410M0 2250H7410M0 2850H7410M0 3450H7410"
      />
      <path fill="#0a3161" d="M0 0H2964V2100H0Z" />
    </SvgImage>
  )
}
