import { mergeProps } from '@ark-ui/react/utils'
import {
  type FocusEvent,
  type HTMLAttributes,
  lazy,
  type PointerEvent,
  type ReactNode,
  Suspense,
  useId,
  useState,
} from 'react'
import { classNames } from '../theme/class-names'
import type { TooltipLook } from './tooltip-bubble'

// A bubble that cannot be loaded is missing; the button that it explains works on.
const TooltipBubble = lazy(() => import('./tooltip-bubble').catch(() => ({ default: () => null })))

export interface TooltipOptions extends TooltipLook {
  content?: ReactNode
  disabled?: boolean | undefined
  /** Whether a press on the trigger closes the tooltip. */
  closeOnClick?: boolean
  /** False where the tooltip repeats the trigger's name, which would be read twice. */
  isDescription?: boolean
}

/**
 * A tooltip beside its trigger: shown while the pointer rests on it or the keyboard has led to it. The trigger
 * is never wrapped, since React would build it anew and the focus would be lost: it takes `trigger`, which is
 * its own attributes with the tooltip's added, and `bubble` stands next to it.
 */
export function useTooltip(
  attributes: HTMLAttributes<HTMLElement>,
  { content, disabled, closeOnClick = true, isDescription = true, ...look }: TooltipOptions,
) {
  const ownId = useId()
  const [isHovered, setIsHovered] = useState(false)
  const [hasKeyboardFocus, setHasKeyboardFocus] = useState(false)
  const isWanted = isHovered || hasKeyboardFocus
  const close = () => {
    setIsHovered(false)
    setHasKeyboardFocus(false)
  }
  // A trigger that is switched off reports no pointer leaving it.
  if (isWanted && (disabled || !content)) close()

  const triggerId = attributes.id ?? ownId
  const bubbleId = `${triggerId}-tooltip`
  return {
    trigger: mergeProps(attributes, {
      id: triggerId,
      'aria-describedby':
        classNames(attributes['aria-describedby'], isWanted && isDescription && bubbleId) || undefined,
      onPointerEnter: (event: PointerEvent) => setIsHovered(event.pointerType !== 'touch'),
      onPointerLeave: () => setIsHovered(false),
      onPointerDown: () => closeOnClick && close(),
      onFocus: (event: FocusEvent) =>
        setHasKeyboardFocus(event.currentTarget.matches(':focus-visible') && !isDialogClosing()),
      onBlur: () => setHasKeyboardFocus(false),
    }),
    bubble: isWanted && (
      <Suspense>
        <TooltipBubble {...look} {...{ triggerId, bubbleId, hasKeyboardFocus }} onClose={close}>
          {content}
        </TooltipBubble>
      </Suspense>
    ),
  }
}

/** It hands the focus back to what it was opened by: nobody asks again what that is, and Escape has other work. */
function isDialogClosing(): boolean {
  return document.querySelector(':is([role="dialog"], [role="alertdialog"])[data-state="closed"]') !== null
}
