import { cloneElement, type HTMLAttributes, type ReactElement } from 'react'
import { type TooltipOptions, useTooltip } from './use-tooltip'

interface TooltipProps extends TooltipOptions {
  /** The trigger: one element that passes its attributes on to the page. */
  children: ReactElement<HTMLAttributes<HTMLElement>>
}

export function Tooltip({ children, ...options }: TooltipProps) {
  const { trigger, bubble } = useTooltip(children.props, options)
  return (
    <>
      {cloneElement(children, trigger)}
      {bubble}
    </>
  )
}
