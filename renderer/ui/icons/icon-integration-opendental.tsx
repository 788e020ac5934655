/*
 * Draws a green disc with one square corner inside an open blue ring; neither color follows the
 * text.
 */
import { SvgImage, type SvgImageProps } from './svg-image'

export default function IconIntegrationOpendental(properties: SvgImageProps) {
  return (
    <SvgImage viewBox="0 0 24 26" width={24} height={26} {...properties}>
      <path stroke="#3a7fca" strokeWidth={3.5} strokeLinecap="round" d="M14.5 3.3A10 10 0 1 0 21.7 10.5" />
      <path fill="#38a169" d="M12 8.5A4.5 4.5 0 1 1 7.5 13V8.5Z" />
    </SvgImage>
  )
}
