/*
 * Paints the British flag in layers, where each shape covers the ones before it. The four
 * triangles of the clip path leave the red of the diagonals on just one side of their middle line.
 */
import { useId } from 'react'
import { SvgImage, type SvgImageProps } from './svg-image'

export default function FlagUk(properties: SvgImageProps) {
  // Two flags on one page must not share a clip path id.
  const id = useId()
  return (
    <SvgImage viewBox="0 0 60 30" width={1200} height={600} {...properties}>
      <clipPath id={id}>
        <path d="M30 15H60V30ZV30H0ZH0V0ZV0H60Z" />
      </clipPath>
      <path fill="#012169" d="M0 0H60V30H0Z" />
      {/* The nested svg clips the ends of the diagonals at the edge of the flag. */}
      <svg width={60} height={30} aria-hidden>
        <path stroke="#fff" strokeWidth={6} d="M0 0 60 30M60 0 0 30" />
        <path stroke="#c8102e" strokeWidth={4} d="M0 0 60 30M60 0 0 30" clipPath={`url(#${id})`} />
      </svg>
      <path stroke="#fff" strokeWidth={10} d="M30 0V30M0 15H60" />
      <path stroke="#c8102e" strokeWidth={6} d="M30 0V30M0 15H60" />
    </SvgImage>
  )
}
