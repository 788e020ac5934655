import type { KeyboardEvent } from 'react'

export const ARROW_KEY_STEPS = {
  horizontal: { ArrowLeft: -1, ArrowRight: 1 },
  vertical: { ArrowUp: -1, ArrowDown: 1 },
} as const

/** Moves the focus between the buttons in the event's `currentTarget`. Home and End focus the first and last one. */
export function moveFocusByArrowKey(event: KeyboardEvent, arrows: Record<string, number>): void {
  const buttons = [...event.currentTarget.querySelectorAll('button')]
  const index = buttons.findIndex(button => button.matches(':focus'))
  if (index < 0 || event.altKey || event.ctrlKey || event.metaKey) return
  const last = buttons.length - 1
  const step = arrows[event.key]
  const target = step ? index + step : { Home: 0, End: last }[event.key]
  if (target === undefined) return
  event.preventDefault()
  buttons[Math.max(0, Math.min(target, last))]?.focus()
}
