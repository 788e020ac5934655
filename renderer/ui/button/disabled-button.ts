import type { MouseEvent } from 'react'

/**
 * The attributes of a disabled button. The native `disabled` attribute would take the focus from the button, for
 * example when a keyboard user reaches the last page of a list, and remove the button from the tab order.
 */
export const DISABLED_BUTTON_ATTRIBUTES = {
  'aria-disabled': true,
  onClick: (event: MouseEvent) => {
    event.preventDefault()
    event.stopPropagation()
  },
} as const
