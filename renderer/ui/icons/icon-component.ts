import type { ComponentType, SVGAttributes } from 'react'

export type IconProps = SVGAttributes<SVGSVGElement>

/** An icon that a component can render with its own size and color, from lucide or from this folder. */
export type IconComponent = ComponentType<IconProps>
