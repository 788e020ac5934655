import type { MouseEvent } from 'react'

/**
 * For a button that takes no press. The browser's own `disabled` would also drop the focus that stands on it, as
 * when somebody pages to the end of a list by keyboard, and hide the button from a screen reader.
 */
export const SWITCHED_OFF = {
  'aria-disabled': true,
  onClick: (event: MouseEvent) => {
    event.preventDefault()
    event.stopPropagation()
  },
} as const
