// A call that comes in covers the page of somebody who may be typing. What is typed on must reach the page, and
// an Enter that was meant for it must not answer, or hang up on, anybody.
import { isEditableTarget, isInOpenPopup } from '@/core/page/key-target'

/** After so long without a key, the next one is meant for what has come up. */
const KEYBOARD_ARM_DELAY_MS = 500
/** Nobody reacts sooner: such a click was meant for what stood there before, or is the second of two. */
const CLICK_DELAY_MS = 300
const CONTROLS = 'button:enabled'

/**
 * Leaves the keyboard to the page until the hands have rested, then leads it to `findStart`, unless the focus is in
 * a text field: from there the Tab key leads on. The result gives the focus back.
 */
export function shareKeyboard(choices: HTMLElement, findStart: () => HTMLElement | null): () => void {
  const listening = new AbortController()
  const opener = document.activeElement
  let isResting = false
  /** The user has come here on purpose. */
  let isMeant = false
  let timer: ReturnType<typeof setTimeout>

  const rest = () => {
    isResting = true
    const { activeElement } = document
    if (!choices.contains(activeElement) && !isEditableTarget({ target: activeElement })) findStart()?.focus()
  }
  const wait = () => {
    isResting = false
    clearTimeout(timer)
    timer = setTimeout(rest, KEYBOARD_ARM_DELAY_MS)
  }
  const take = (event: Event) => {
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  const hearKey = (event: KeyboardEvent) => {
    const isHere = isInside(choices, event)
    if (event.key === 'Tab') {
      if (isInOpenPopup(event) || !(isHere || isResting)) return
      take(event)
      isMeant = true
      focusNext(choices, event.shiftKey)
      return
    }
    if (isHere && (event.key === 'Enter' || event.key === ' ')) {
      if (isMeant || (isResting && !event.repeat)) return
      take(event)
    }
    wait()
  }
  // At the window, before all others: a dialog below would take the keyboard back.
  const options = { capture: true, signal: listening.signal }
  window.addEventListener('keydown', hearKey, options)
  window.addEventListener(
    'focusin',
    event => isInside(choices, event) && event.stopImmediatePropagation(),
    options,
  )
  choices.addEventListener('pointerdown', () => (isMeant = true), options)
  choices.style.pointerEvents = 'none'
  const clickTimer = setTimeout(() => choices.style.removeProperty('pointer-events'), CLICK_DELAY_MS)
  wait()
  return () => {
    listening.abort()
    clearTimeout(timer)
    clearTimeout(clickTimer)
    const isLost = choices.contains(document.activeElement) || document.activeElement === document.body
    if (isLost && opener instanceof HTMLElement) opener.focus({ preventScroll: true })
  }
}

function isInside(choices: HTMLElement, { target }: Event): boolean {
  return target instanceof Node && choices.contains(target)
}

function focusNext(choices: HTMLElement, isBackwards: boolean): void {
  const controls = [...choices.querySelectorAll<HTMLElement>(CONTROLS)]
  const current = controls.findIndex(control => control.matches(':focus'))
  const next = isBackwards ? (current < 0 ? -1 : current - 1) : current + 1
  controls.at(next % controls.length)?.focus()
}
