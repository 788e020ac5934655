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
import type { TooltipAppearance } from './tooltip-bubble'

// If the file cannot be loaded, there is no tooltip, but its trigger still works.
const TooltipBubble = lazy(() => import('./tooltip-bubble').catch(() => ({ default: () => null })))

export interface TooltipOptions extends TooltipAppearance {
  content?: ReactNode
  disabled?: boolean | undefined
  /** Whether pressing the trigger closes the tooltip. */
  closeOnClick?: boolean
  /** False if the tooltip repeats the trigger's name, which a screen reader would read twice. */
  isDescription?: boolean
}

/**
 * Shows a tooltip while its trigger is hovered or has keyboard focus. Callers spread the returned `trigger` on the
 * trigger element instead of `attributes`, which it includes, and render `bubble` next to the element. There is no
 * wrapper around the trigger, because adding one when the tooltip opens would remount the trigger and lose the focus.
 */
export function useTooltip(
  attributes: HTMLAttributes<HTMLElement>,
  { content, disabled, closeOnClick = true, isDescription = true, ...appearance }: TooltipOptions,
) {
  const generatedId = useId()
  const [isHovered, setIsHovered] = useState(false)
  const [hasKeyboardFocus, setHasKeyboardFocus] = useState(false)
  const isOpen = isHovered || hasKeyboardFocus
  const close = () => {
    setIsHovered(false)
    setHasKeyboardFocus(false)
  }
  // A disabled trigger may not report that the pointer has left it.
  if (isOpen && (disabled || !content)) close()

  const triggerId = attributes.id ?? generatedId
  const bubbleId = `${triggerId}-tooltip`
  return {
    trigger: mergeProps(attributes, {
      id: triggerId,
      'aria-describedby':
        classNames(attributes['aria-describedby'], isOpen && isDescription && bubbleId) || undefined,
      onPointerEnter: (event: PointerEvent) => setIsHovered(event.pointerType !== 'touch'),
      onPointerLeave: () => setIsHovered(false),
      onPointerDown: () => closeOnClick && close(),
      onFocus: (event: FocusEvent) =>
        setHasKeyboardFocus(event.currentTarget.matches(':focus-visible') && !isDialogClosing()),
      onBlur: () => setHasKeyboardFocus(false),
    }),
    bubble: isOpen && (
      <Suspense>
        <TooltipBubble {...appearance} {...{ triggerId, bubbleId, hasKeyboardFocus }} onClose={close}>
          {content}
        </TooltipBubble>
      </Suspense>
    ),
  }
}

/** Returns whether a dialog is closing. It then returns the focus to its opener, which should not open a tooltip. */
function isDialogClosing(): boolean {
  return document.querySelector(':is([role="dialog"], [role="alertdialog"])[data-state="closed"]') !== null
}
