import type { ComponentType, SVGAttributes } from 'react'

export type IconProps = SVGAttributes<SVGSVGElement>

/** A drawing that a component places and colours: a lucide icon or one of our own. */
export type IconComponent = ComponentType<IconProps>
