import { toCssSize } from '../theme/tokens'

interface ColorDotProps {
  /** In pixels. */
  radius: number
  color: string
  margin?: number | string
}

/** A dot that shows which color of a chart a text belongs to. */
export function ColorDot({ radius, color, margin = 0 }: ColorDotProps) {
  const size = toCssSize(radius * 2)
  return (
    <div
      style={{
        flexShrink: 0,
        width: size,
        height: size,
        margin: toCssSize(margin),
        borderRadius: '50%',
        background: color,
        forcedColorAdjust: 'none',
      }}
    />
  )
}
