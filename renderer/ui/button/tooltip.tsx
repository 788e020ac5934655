import { cloneElement, type HTMLAttributes, type ReactElement } from 'react'
import { type TooltipOptions, useTooltip } from './use-tooltip'

interface TooltipProps extends TooltipOptions {
  /** The trigger: a single element that passes its props on to a DOM element. */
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
