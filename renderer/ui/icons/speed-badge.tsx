import { SvgLettering } from './lettering'
import { SvgImage, type SvgImageProps } from './svg-image'

/** A playback speed in a rounded frame. It has the color of the surrounding text. */
export function PlaybackSpeedBadge({ label, ...properties }: SvgImageProps & { label: string }) {
  return (
    <SvgImage viewBox="0 0 32 32" width={32} height={32} {...properties}>
      <rect x={1} y={6} width={30} height={20} rx={5} stroke="currentColor" strokeWidth={1.5} />
      <SvgLettering text={label} x={16} y={11.75} height={8.5} weight={1.7} spacing={2.6} />
    </SvgImage>
  )
}
