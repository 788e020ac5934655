/*
 * Draws the two halves of the symbol, each with its own gradient over the same three colors.
 */
import { useId } from 'react'
import { VANTRI_LOGO_PATHS } from './logo-paths'
import { SvgImage, type SvgImageProps } from './svg-image'

export default function IconIntegrationVantri(properties: SvgImageProps) {
  // Both gradient ids start with this, so several icons on a page keep their own gradients.
  const id = useId()
  const colors = (
    <>
      <stop stopColor="#7c3aed" />
      <stop offset={0.5} stopColor="#2563eb" />
      <stop offset={1} stopColor="#06b6d4" />
    </>
  )
  // The gradient coordinates are view box units: the left one runs downwards, the right one
  // upwards.
  return (
    <SvgImage viewBox="0 0 27 18" width={27} height={18} {...properties}>
      <linearGradient id={`${id}left`} gradientUnits="userSpaceOnUse" x1={0} y1={0} x2={15} y2={18}>
        {colors}
      </linearGradient>
      <linearGradient id={`${id}right`} gradientUnits="userSpaceOnUse" x1={12} y1={18} x2={27} y2={0}>
        {colors}
      </linearGradient>
      <path fill={`url(#${id}left)`} d={VANTRI_LOGO_PATHS.left} />
      <path fill={`url(#${id}right)`} d={VANTRI_LOGO_PATHS.right} />
    </SvgImage>
  )
}
